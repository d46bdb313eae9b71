/** The vocabulary of the views on a shared battle, for the rooms that meet them only on the page's record. */
export type { FogObserver } from '../../network/presentation/fogViews';
export type { PlacementContext } from '../../network/presentation/placementContext';
export type { FormationFlash } from '../../network/presentation/viewerTeams';
