import { resize } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import type { Point } from '../../records/battleTypes';
import { dropMarch } from '../orders/marchStroke';
import { followEvents } from './eventFollow';
import { enemyFacingYaw, fullMap, localBases } from './viewControls';
import { isNarrow } from './viewLayout';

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
  resize(page);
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
  resize(page);
}

/** `entry`: a step of a gesture, which halts where the flat map and the 3D view meet. */
export function setZoom(page: BattlePage, value: number, anchor?: Point, entry = false): void {
  const { camera } = page;
  const zoom = page.threeDisabled ? Math.min(2, value) : value;
  interruptOpening(page);
  faceEnemy(page, zoom);
  if (entry) camera.entryZoom(zoom, anchor);
  else camera.setZoom(zoom, anchor);
  viewChanged(page, 'zoom');
}

export function focusSelected(page: BattlePage): void {
  const { camera, state, M } = page;
  interruptOpening(page);
  const formation =
    state.formations.find((f) => f.id === state.selectedFormation) ?? state.formations.find((f) => f.main);
  const { x, y } = formation ? M.centroid(state, formation) : page.viewFocus;
  if (camera.overview) camera.yaw = enemyFacingYaw(page);
  camera.focus({ x, y }, Math.max(camera.zoom, isNarrow(page) ? 8 : 4));
  viewChanged(page, 'formation');
}

/** Between the whole map and the last 3D view. */
export function toggleMapMode(page: BattlePage): void {
  const { camera } = page;
  interruptOpening(page);
  if (camera.is3D) {
    page.mapReturn = camera.snapshot();
    fullMap(page);
    return;
  }
  if (page.mapReturn) {
    camera.focus(page.mapReturn, page.mapReturn.zoom);
  } else {
    const [{ x, y }] = localBases(page);
    camera.focus({ x, y, pitch: 10, yaw: enemyFacingYaw(page) }, 5);
  }
  viewChanged(page, 'zoom');
}

/** A flat map that is zoomed keeps the heading with which a flight of the event camera leaves it. */
export function faceEnemy(page: BattlePage, zoom: number): void {
  if (page.camera.overview && zoom > 1) page.camera.yaw = enemyFacingYaw(page);
}

export function viewChanged(page: BattlePage, kind?: CameraInput): void {
  page.zoom = page.camera.zoom;
  cameraInput(page, kind);
  resize(page);
}
