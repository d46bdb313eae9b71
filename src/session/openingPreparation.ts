import { renderVisibility } from '../map/fog/renderVisibility';
import { rebuildPendingModels } from '../map/view/activeView';
import type { BattlePage } from '../page/pageState';
import { openingPose } from '../page/presentation/openingTour';
import { worldTeam } from '../rules/worldTeam';

/** Seconds after which the opening flight has just left the flat map. */
const ENTRY = 7.2;

/** Prepares the first 3D view of a battle two frames after its start, when the page has drawn it. */
export function scheduleOpeningView(page: BattlePage): void {
  if (page.openingPreparationFrame !== null) return;
  const { state } = page;
  page.openingPreparationFrame = requestAnimationFrame(() => {
    page.openingPreparationFrame = requestAnimationFrame(() => {
      page.openingPreparationFrame = null;
      const wanted = page.state === state && page.openingCamera && !page.battleQuiet && !document.hidden;
      if (wanted) prepareOpeningView(page);
    });
  });
}

/** Gets models, picture and shader programs ready, once for each battle. */
export function prepareOpeningView(page: BattlePage): void {
  const { scene, state, camera } = page;
  if (state.phase !== 'running' || page.threeDisabled || !scene?.ready || scene.entryState === state) return;
  scene.entryState = state;
  rebuildPendingModels(page, scene);
  const pose = openingPose(camera.snapshot(), ENTRY, worldTeam(state) === 1, false);
  scene.preloadEntry(state, renderVisibility(page), pose);
}
