import { resize } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { viewerBases } from '../../page/presentation/viewerTeams';
import type { Base, Point } from '../../records/battleTypes';
import { cameraInput, interruptOpening } from './cameraOwnership';

/** Both barracks as the player counts them, his own first. */
export function localBases(page: BattlePage): [Base, Base] {
  return viewerBases(page.state, page.M);
}

/** Degrees of a view that looks from the player's barracks to the enemy's. */
export function enemyFacingYaw(page: BattlePage): number {
  const [own, enemy] = localBases(page);
  return (Math.atan2(own.x - enemy.x, own.y - enemy.y) * 180) / Math.PI;
}

export function rotateView(page: BattlePage, degrees: number): void {
  interruptOpening(page);
  if (page.manualEventFollow) return;
  page.camera.rotate(degrees);
  cameraInput(page);
  resize(page);
}

export function tiltView(page: BattlePage, pitch: number): void {
  interruptOpening(page);
  if (page.manualEventFollow) return;
  leaveOverview(page);
  page.camera.setPitch(pitch);
  cameraInput(page);
  resize(page);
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
  page.zoom = page.camera.zoom;
  cameraInput(page, 'zoom');
  resize(page);
}

/** Pixels of the map shell. */
export function localPoint(event: { clientX: number; clientY: number }): Point {
  const shell = element('mapShell').getBoundingClientRect();
  return { x: event.clientX - shell.left, y: event.clientY - shell.top };
}

export function pointerOnTerrain(page: BattlePage, event: PointerEvent): boolean {
  if (event.target instanceof Element && event.target.closest('.world-badge')) return true;
  const pointer = localPoint(event);
  const place = page.camera.world(pointer.x, pointer.y);
  return place !== null && page.T.inside(place.x, place.y);
}
