import { cancelInput, chooseFormation } from '../../battle/state/selection';
import type { BattlePage } from '../../page/pageState';
import type { BadgeChoice } from '../../page/state/gestureState';
import type { Point } from '../../records/battleTypes';
import { distance } from '../../rules/distances';
import { activateBadge } from '../badges/badgeActivation';
import { updateBadges } from '../badges/worldBadges';
import { leaveCommandCleanScreen, waitsForPoint } from '../cleanScreen/commandCleanScreen';
import { updateInput } from '../commands/orderPrompt';
import { clearOfficerEra } from '../orders/dropChoices';
import { mapClicked } from '../orders/mapTap';
import { updateMarkers } from '../overview/annotationLayers';
import { viewChanged } from '../view/cameraOwnership';
import { pointerOnTerrain } from '../view/mapPoint';
import { isSecondClick } from './secondClick';

/** ms that the badges show after a tap. */
const BADGE_WINDOW = 5000;
const DOUBLE_TAP_TIME = 320;
const DOUBLE_TAP_DISTANCE = 24;

/** A tap shows the badges; on a phone a second one on free ground shows the action buttons in their place. */
export function showBadgesAfterTap(page: BattlePage, event: PointerEvent, onBadge: boolean): void {
  const now = performance.now();
  const phone = globalThis.OrvaneRiVoMobile;
  const again = now < page.badgeTapUntil;
  page.badgePointerInside = pointerOnTerrain(page, event);
  page.badgeActivity = now;
  page.badgeTapUntil = now + BADGE_WINDOW;
  page.badgeTapTouch = event.pointerType === 'touch';
  if (phone?.enabled) {
    // Also after the end: no other way leads from the finished battlefield to the menu.
    const begun = page.state.phase !== 'deployment' && page.state.phase !== 'targeting';
    if (again && !onBadge && begun && isFree(page)) {
      page.badgeTapUntil = 0;
      phone.showActions?.();
    } else {
      phone.hideActions?.();
    }
  }
  updateBadges(page);
}

/** Before a battle: every tap sends a regiment off. */
export function waitsForFirstGoals({ state }: BattlePage): boolean {
  return state.inputMode.kind === 'deployment' || Boolean(state.networkOpening);
}

/** A tap beside the badges: the second of a quick pair zooms in, every other one may be an order. */
export function clickMap(page: BattlePage, event: PointerEvent, point: Point): void {
  if (waitsForFirstGoals(page) && isSecondClick(event)) return;
  const now = performance.now();
  const free = isFree(page) && !page.state.networkOpening && !page.state.isReplay;
  if (free && isSecondTap(page, point, now)) {
    page.previousTap = null;
    viewChanged(page, 'zoom');
    page.camera.tapZoom(point, now, page.threeDisabled);
    return;
  }
  page.previousTap = free ? { ...point, time: now } : null;
  if (!page.cleanView || page.commandCleanHold) mapClicked(page, event);
}

export function chooseBadge(page: BattlePage, badge: BadgeChoice): void {
  clearOfficerEra(page);
  activateBadge(page, badge);
}

/** The right button lets go of whatever was chosen. Opening targets stay asked for: no battle starts without them. */
export function cancelSelection(page: BattlePage): void {
  page.orderPlacement.cancel();
  cancelInput(page.state);
  chooseFormation(page.state, null);
  page.badgeOrderSelected = false;
  // Nothing waits for a point any longer, unless a marker does.
  if (!page.networkSignal) leaveCommandCleanScreen(page);
  updateInput(page);
  updateMarkers(page);
}

/** Nothing waits for a point on the map. */
function isFree(page: BattlePage): boolean {
  return !waitsForPoint(page) && !page.orderPlacement.draft;
}

function isSecondTap({ previousTap }: BattlePage, point: Point, now: number): boolean {
  return (
    previousTap !== null &&
    now - previousTap.time <= DOUBLE_TAP_TIME &&
    distance(point, previousTap) <= DOUBLE_TAP_DISTANCE
  );
}
