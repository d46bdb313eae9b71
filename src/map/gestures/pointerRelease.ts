/*
 * Ends a pointer's press and decides whether it was a tap, a cancel or only the end of a gesture.
 * The march, the marker and the pinch are finished first, while the page still knows the pointer;
 * then the pointer is dropped, and the tap or cancel acts on what was read before that.
 */
import type { BattlePage } from '../../page/pageState';
import type { Point } from '../../records/battleTypes';
import { distance } from '../../rules/distances';
import { finishMarch } from '../orders/marchStroke';
import { localPoint } from '../view/mapPoint';
import { finishMarkerGesture } from './markerGesture';
import { showPanning } from './movedView';
import { flushPinch } from './pinchGesture';
import { TAP_TOLERANCE } from './pointerMove';
import { showPressedButton } from './pointerPress';
import { cancelSelection, chooseBadge, clickMap, showBadgesAfterTap } from './tapRecognition';

/** A pointer goes up, or is lost. Only a whole and quiet press is a tap. */
export function releasePointer(page: BattlePage, event: PointerEvent): void {
  const pressed = page.pointers.get(event.pointerId);
  if (!pressed) return;
  const up = event.type === 'pointerup';
  // A lost pointer ends where it was last recorded, not where its event says.
  const point = up ? localPoint(event) : pressed;
  if (up) noticeFastStroke(page, point);
  finishMarch(page, event);
  const movedMarker = finishMarkerGesture(page, up, point);
  flushPinch(page);

  // Read only here, since noticeFastStroke may just have set gestureMoved.
  const quiet = up && !page.gestureMoved;
  const cancels = quiet && event.button === 2;
  // The lifted pointer is still counted, so a size of 1 means that no other finger is down.
  const taps = quiet && event.button === 0 && page.pointers.size === 1 && !movedMarker;
  const { badge = null, restores } = page.drag ?? {};
  dropPointer(page, event);

  if (taps && !page.cleanView) showBadgesAfterTap(page, event, badge !== null);
  if (taps && !badge && !restores) clickMap(page, event, point);
  else page.previousTap = null;
  // In the player's own clean screen the map is only looked at.
  if (page.cleanView && !page.commandCleanHold) return;
  if (taps && badge) chooseBadge(page, badge);
  if (cancels) cancelSelection(page);
}

/** A stroke can be so quick that no move was reported between its ends. */
function noticeFastStroke(page: BattlePage, point: Point): void {
  // Reached before finishMarch, so a stroke made active here is already active when the march is
  // finished.
  const { stroke, drag } = page;
  if (!stroke || stroke.active || !drag) return;
  if (distance(point, drag.start) <= TAP_TOLERANCE) return;
  page.gestureMoved = true;
  stroke.active = true;
}

function dropPointer(page: BattlePage, event: PointerEvent): void {
  page.pointers.delete(event.pointerId);
  page.pinch = null;
  const [left] = page.pointers.values();
  if (left) {
    // The finger that stays down starts a fresh drag from where it is, without the old badge, so
    // lifting it can't choose that badge.
    page.drag = { ...left, start: left, button: 0, pointerType: event.pointerType, badge: null };
    return;
  }
  page.drag = null;
  page.camera.zoomGesture = null;
  showPanning(false);
  showPressedButton(null);
}
