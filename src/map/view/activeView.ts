import { resize } from '../../page/pageActivity';
import { findElement } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { forgetVisibility } from '../fog/renderVisibility';

/** Keeps the drawing in step when the camera goes from the flat map to the 3D view or back. */
export function syncActiveView(page: BattlePage): void {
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
