import { redrawView } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import { dropMarch } from '../orders/dropChoices';
import { followEvents } from './eventFollow';

/** What the player did to the camera. Manual event following bears with "map" and ends with the others. */
export type CameraInput = 'map' | 'zoom' | 'gesture' | 'formation';

/** The player takes the camera: whatever moved it by itself lets go. */
export function cameraInput(page: BattlePage, kind: CameraInput = 'map'): void {
  if (kind === 'zoom' || kind === 'gesture') {
    dropMarch(page);
    page.badgeTapUntil = 0;
    page.badgePointerInside = false;
    globalThis.OrvaneRiVoMobile?.hideActions?.();
  }
  interruptOpening(page);
  page.openingAutoAt = null;
  if (page.manualEventFollow && kind === 'map') return;

  page.cameraDirector.cancel();
  page.scene?.cinematic?.cancel();
  redrawView(page);
  page.lastCameraInput = performance.now();
  if (page.state.phase === 'running') {
    page.battleViewStarted = true;
    followEvents(page, false);
  }
}

/** Ends the opening camera as if the player had taken over. */
export function interruptOpening(page: BattlePage): void {
  if (!page.openingCamera) return;
  page.openingCamera = null;
  page.battleViewStarted = true;
  followEvents(page, false);
  page.lastCameraInput = performance.now();
  redrawView(page);
}

export function viewChanged(page: BattlePage, kind?: CameraInput): void {
  cameraInput(page, kind);
  redrawView(page);
}
