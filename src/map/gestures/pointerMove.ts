import { wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import type { Point } from '../../records/battleTypes';
import { distance } from '../../rules/distances';
import { updateBadges } from '../badges/worldBadges';
import { sampleMarch } from '../orders/marchStroke';
import { viewChanged } from '../view/cameraOwnership';
import { localPoint, pointerOnTerrain } from '../view/mapPoint';
import { dragMarker, finishMarkerGesture } from './markerGesture';
import { hideTapDisplays, showPanning, TILT } from './movedView';
import { flushPinch } from './pinchGesture';

/** Pixels from the press up to which a gesture is still a tap. */
export const TAP_TOLERANCE = 6;

/** Degrees of the view per pixel. */
const TURN = -0.14;

export function movePointer(page: BattlePage, event: PointerEvent): void {
  if (!page.pointers.has(event.pointerId)) {
    hover(page, event);
    return;
  }
  const point = localPoint(event);
  page.pointers.set(event.pointerId, point);
  if (page.markerGesture) {
    dragMarker(page, point);
  } else if (page.pointers.size > 1) {
    // Both fingers report by themselves: one step a frame sees where both of them are.
    if (page.pinch && !page.pinchFrame) page.pinchFrame = requestAnimationFrame(() => flushPinch(page));
  } else {
    dragTo(page, point);
  }
}

function hover(page: BattlePage, event: PointerEvent): void {
  const onTerrain = pointerOnTerrain(page, event);
  if (page.pointers.size === 0 && !onTerrain) page.badgePointerInside = false;
  if (globalThis.OrvaneRiVoMobile?.enabled || event.buttons !== 0) return;
  const { x, y } = localPoint(event);
  page.orderPlacement.move(page.camera.world(x, y));
  page.badgePointerInside = onTerrain;
  if (onTerrain) page.badgeActivity = performance.now();
  updateBadges(page);
}

function dragTo(page: BattlePage, point: Point): void {
  const { drag, stroke, camera } = page;
  if (!drag) return;
  if (!page.gestureMoved) {
    if (distance(point, drag.start) <= TAP_TOLERANCE) return;
    page.gestureMoved = true;
    finishMarkerGesture(page, false);
  }
  if (stroke) {
    stroke.active = true;
    sampleMarch(page, point);
    wake(page);
    return;
  }

  hideTapDisplays(page);
  const dx = point.x - drag.x;
  const dy = point.y - drag.y;
  // With the 3D view off there is nothing to turn, and a map that ignores the hand would seem stuck.
  if (drag.pointerType === 'mouse' && drag.button === 0 && !page.threeDisabled) {
    camera.rotate(TURN * dx);
    camera.setPitch(camera.pitch + TILT * dy);
  } else {
    camera.pan(dx, dy);
  }
  drag.x = point.x;
  drag.y = point.y;
  showPanning(true);
  viewChanged(page, 'gesture');
}
