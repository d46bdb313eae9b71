import { resize } from '../../page/pageActivity';
import { findElement } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { forgetVisibility } from '../fog/renderVisibility';

/** Keeps the drawing in step when the camera goes from the flat map to the 3D view or back. */
export function syncActiveView(page: BattlePage): void {
  if (page.threeDisabled && page.camera.is3D) stayFlat(page);
  const { is3D } = page.camera;
  if (page.activeView === is3D) return;
  page.activeView = is3D;
  page.overviewFrame = null;
  page.overlayStamp = '';
  page.fogStamp = '';
  forgetVisibility(page);
  page.lastSceneDetails = 0;
  const raster = findElement('overviewTerrain');
  if (raster) raster.hidden = is3D;
  resize(page);
}

/**
 * Shots, focus and turns know only the 3D view above zoom 1. Without one they come out on the flat map, and they do
 * so before anything is laid out for a view that is not there.
 */
function stayFlat(page: BattlePage): void {
  const { camera } = page;
  camera.focus({ x: camera.x, y: camera.y, projection: 'orthographic' }, Math.min(2, camera.zoom));
  page.zoom = camera.zoom;
  page.viewDirty = true;
}
