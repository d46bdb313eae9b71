import { centroid } from '../../battle/state/forces';
import { redrawView } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import type { Point } from '../../records/battleTypes';
import { cameraInput, interruptOpening, viewChanged } from './cameraOwnership';
import { enemyFacingYaw, localBases } from './ownSide';
import { isNarrow } from './viewLayout';

export function rotateView(page: BattlePage, degrees: number): void {
  interruptOpening(page);
  if (page.manualEventFollow) return;
  page.camera.rotate(degrees);
  cameraInput(page);
  redrawView(page);
}

export function tiltView(page: BattlePage, pitch: number): void {
  interruptOpening(page);
  if (page.manualEventFollow) return;
  leaveOverview(page);
  page.camera.setPitch(pitch);
  cameraInput(page);
  redrawView(page);
}

/** The flat map has no tilt: the same place seen straight from above in 3D can be tilted from there. */
export function leaveOverview(page: BattlePage): void {
  const { camera } = page;
  if (camera.is3D || page.threeDisabled) return;
  camera.focus({ x: camera.x, y: camera.y, projection: 'perspective', pitch: 90, yaw: 0 }, camera.zoom);
}

export function fullMap(page: BattlePage): void {
  interruptOpening(page);
  page.camera.reset();
  cameraInput(page, 'zoom');
  redrawView(page);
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
  const { camera, state } = page;
  interruptOpening(page);
  const formation =
    state.formations.find((f) => f.id === state.selectedFormation) ?? state.formations.find((f) => f.main);
  const { x, y } = formation ? centroid(state, formation) : page.viewFocus;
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
