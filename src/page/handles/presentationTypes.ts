/** The vocabulary of the views on a shared battle, for the rooms that meet them only on the page's record. */
export type { FogObserver } from '../presentation/fogViews';
export type { PlacementContext } from '../presentation/placementContext';
export type { FormationFlash } from '../presentation/viewerTeams';
