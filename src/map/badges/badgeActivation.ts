/*
 * Turns a tap on a badge into a selection. An officer's regiment has to be tapped twice before it
 * is taken over; another regiment is selected and gets its quick buttons; a launcher waits for a
 * point on the map. The page carries the state between taps: the armed takeover, the place of the
 * buttons and the times at which each offer ends.
 */
import { cancelInput, chooseFormation } from '../../battle/state/selection';
import { selectRocket } from '../../battle/support/rocketLauncher';
import { revealMarkers } from '../../page/fullView';
import { redrawView, wake } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { BadgeChoice } from '../../page/state/gestureState';
import { status } from '../../page/statusLine';
import type { Formation, Point } from '../../records/battleTypes';
import { enterCommandCleanScreen, leaveCommandCleanScreen } from '../cleanScreen/commandCleanScreen';
import { flashFormation, selectFormation } from '../commands/commandActions';
import { formationUI } from '../commands/commandPanel';
import { updateInput } from '../commands/orderPrompt';
import { launcherName } from '../commands/regimentName';
import { cancelQuickDefense } from '../orders/dropChoices';
import { takeOverFormation } from '../orders/officerControls';
import { cameraInput } from '../view/cameraOwnership';
import { CHOICE_WINDOW, positionQuickDefend } from './quickButtonPlacement';
import { updateBadges } from './worldBadges';

/** ms */
const TAKEOVER_WINDOW = 2000;
/**
 * Longer than TAKEOVER_WINDOW, so the time of the tap does not run out while a second one would
 * still count.
 */
const BADGES_SHOWN = 2500;

/** A badge was tapped: its regiment or launcher waits for a point. */
export function activateBadge(page: BattlePage, { formation: id, rocket }: BadgeChoice): void {
  const { state } = page;
  if (state.isReplay || state.delegated) return;
  // An id that is no longer among the formations gives undefined, and without a rocket the tap
  // then selects nothing.
  const formation = id === undefined ? undefined : state.formations.find((candidate) => candidate.id === id);
  if (formation?.officerId) {
    tapOfficer(page, formation);
    return;
  }
  // A tap on any other badge disarms a takeover, so the officer's regiment needs two new taps
  // afterwards.
  page.takeoverBadge = null;
  cameraInput(page, 'formation');
  page.orderPlacement.cancel();
  cancelQuickDefense(page);
  if (formation) offerOrders(page, formation.id);
  else if (rocket) chooseLauncher(page, rocket);
}

/** The first tap on an officer's regiment only selects it; a second one takes it back from him. */
function tapOfficer(page: BattlePage, formation: Formation): void {
  const { state, takeoverBadge } = page;
  const now = performance.now();
  revealMarkers(page);
  page.badgeTapUntil = now + BADGES_SHOWN;
  // The armed tap counts only for the same regiment in the same state object. Armed at 5000, it
  // holds up to and including 7000; a tap at 7001 arms it again.
  if (takeoverBadge?.state === state && takeoverBadge.id === formation.id && now <= takeoverBadge.until) {
    // Disarmed before the attempt, so after a failed one the next tap selects again instead of
    // trying at once.
    page.takeoverBadge = null;
    if (!takeOverFormation(page, formation)) status(page, '接管未完成', '请重试');
  } else {
    chooseFormation(state, formation.id);
    cancelInput(state);
    leaveCommandCleanScreen(page);
    flashFormation(page, formation.id);
    page.takeoverBadge = { state, id: formation.id, until: now + TAKEOVER_WINDOW };
    redrawView(page);
  }
  formationUI(page);
  updateBadges(page, true);
  wake(page);
}

function offerOrders(page: BattlePage, id: string): void {
  page.badgeChoiceAnchor = badgeAnchor(id);
  page.officerBadgeChoice = false;
  selectFormation(page, id);
  // Refused: the buttons beside this badge would act for the regiment that was chosen before.
  if (page.state.selectedFormation !== id) return;
  page.badgeOrderSelected = true;
  // This must be set before the next pass: with the time already over, positionQuickDefend would
  // end the choice that has just begun.
  page.badgeChoicesUntil = performance.now() + CHOICE_WINDOW;
  enterCommandCleanScreen(page);
  updateBadges(page, true);
  // updateBadges ends with this call too, but returns before it while an unmoved drag holds a
  // badge. Called here, the buttons come in either case.
  positionQuickDefend(page);
}

function chooseLauncher(page: BattlePage, id: string): void {
  if (!selectRocket(page.state, id)) return;
  revealMarkers(page);
  formationUI(page);
  updateInput(page);
  status(page, '火箭炮已选中', `${launcherName(id)} · 点击地图指定一轮覆盖`);
  enterCommandCleanScreen(page);
}

/** Where the badge stands on the screen; the quick buttons stay there while it moves on. */
function badgeAnchor(id: string): Point | null {
  // Reads the position that the last pass wrote as a style, so "412.5px" gives 412.5. On null the
  // quick buttons use the badge's current place instead.
  for (const badge of element('worldBadges').querySelectorAll<HTMLElement>('.world-badge')) {
    if (badge.dataset.formation !== id) continue;
    return { x: Number.parseFloat(badge.style.left), y: Number.parseFloat(badge.style.top) };
  }
  return null;
}
