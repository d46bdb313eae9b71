import type { SceneHandle } from '../../page/handles/sceneHandles';
import { redrawView } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import { renderVisibility } from '../fog/renderVisibility';
import { drawOverviewTerrain } from '../ground/overviewRaster';
import { fogChanged } from './pictureChanges';

/** Keeps the drawing in step when the camera goes from the flat map to the 3D view or back; runs in every frame. */
export function syncActiveView(page: BattlePage): void {
  const { scene } = page;
  const { is3D } = page.camera;
  if (page.activeView === is3D && page.activeViewScene === scene) return;
  page.activeView = is3D;
  page.activeViewScene = scene;
  fogChanged(page);
  page.lastSceneDetails = 0;
  // The vector map is what remains when the 3D view loses its context.
  if (is3D) drawOverviewTerrain(page);
  if (scene?.ready) syncScene(page, scene, is3D);
  redrawView(page);
}

/** What happened out of sight has no late effects, and what was put off is done. */
function syncScene(page: BattlePage, scene: SceneHandle, shown: boolean): void {
  const { eventSequence } = page.state;
  scene.suspended = !shown;
  scene.resetEffects(eventSequence);
  if (scene.units) scene.units.eventCursor = eventSequence;
  if (!shown) return;
  rebuildPendingModels(page, scene);
  if (!scene.pendingTextureForce) return;
  scene.pendingTextureForce = false;
  scene.refreshTexture(true);
}

/** The level of detail was changed while the flat map was shown. */
export function rebuildPendingModels(page: BattlePage, scene: SceneHandle): void {
  if (!scene.modelsDirty) return;
  const { suspended } = scene;
  scene.suspended = false;
  try {
    scene.rebuildModels(page.state, renderVisibility(page));
    scene.modelsDirty = false;
  } finally {
    scene.suspended = suspended;
  }
}
