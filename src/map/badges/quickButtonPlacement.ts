/*
 * Lays one or two buttons over the badge of the chosen regiment and lets them fade. Each call
 * computes the strength left to the choice; at 0 it first gives up the selection, then hides the
 * buttons. The tap that opens a choice sets its flags and its end on the page, and later passes
 * only read them until the time is up.
 */
import { cancelInput, chooseFormation } from '../../battle/state/selection';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { status } from '../../page/statusLine';
import { hide, setText } from '../../page/writeChanges';
import { clamp } from '../../rules/clamp';
import { leaveCommandCleanScreen } from '../cleanScreen/commandCleanScreen';
import { updateInput } from '../commands/orderPrompt';
import { regimentName } from '../commands/regimentName';
import { closeBadgeChoice } from '../orders/dropChoices';

/** ms for which a tapped badge offers its buttons, fading. */
export const CHOICE_WINDOW = 2000;
/** Pixels: one button, and from one to the next. */
const BUTTON = 45.5;
/**
 * The button's 45.5 and a space of 4.
 */
const STEP = 49.5;

/** Shows the quick buttons in the place of the tapped badge, and ends a choice that led to no order. */
export function positionQuickDefend(page: BattlePage): void {
  const strength = choiceStrength(page);
  // Comes before the selection is read below, since it may clear it.
  if (strength === 0) endChoice(page);

  const { state, badges, size } = page;
  const id = state.selectedFormation;
  const badge = id === null ? undefined : badges.find(({ key }) => key === `f:${id}`);
  const open =
    page.badgeOrderSelected &&
    badge !== undefined &&
    !badge.button.hidden &&
    state.phase === 'running' &&
    strength > 0;
  for (const { button } of badges) {
    const covered = open && button === badge.button;
    if (button.classList.contains('badge-command-open') !== covered) {
      button.classList.toggle('badge-command-open', covered);
    }
  }
  const officer = state.formations.find((formation) => formation.id === id)?.officerId;
  const [quickOfficer, quickDefend] = [element('quickOfficer'), element('quickDefend')];
  hide(quickOfficer, !open);
  // A regiment under an officer offers only the takeover, so the second button stays hidden.
  hide(quickDefend, !open || Boolean(officer));
  if (!open) return;

  setText(quickOfficer, officer ? '接管' : '副官');
  const width = officer ? BUTTON : BUTTON + STEP;
  const anchor = page.badgeChoiceAnchor ?? badge;
  // Two buttons are 95 wide: around x = 600 they start at 552.5 and 602. Around x = 10 the left
  // edge would be -37.5 and is held at 4.
  const left = clamp(anchor.x - width / 2, 4, size.w - width - 4);
  const top = clamp(anchor.y - 35, 48, size.h - 34);
  [quickOfficer, quickDefend].forEach(({ style }, i) => {
    style.left = `${left + STEP * i}px`;
    style.top = `${top}px`;
    style.opacity = String(strength);
  });
}

function choiceStrength({ stroke, badgeChoicesUntil }: BattlePage): number {
  if (stroke) return 1;
  // With 500 ms left the strength is 0.25. A route being drawn holds it at 1, however long that
  // takes.
  return clamp((badgeChoicesUntil - performance.now()) / CHOICE_WINDOW, 0, 1);
}

/** The time is up. An order that is still being given keeps its regiment. */
function endChoice(page: BattlePage): void {
  // Every pass after the end comes here again; the flag lets only an open choice be ended.
  if (!page.badgeOrderSelected) return;
  // Here just the flags fall: the selection and the input mode stay as they are.
  if (page.officerBadgeChoice) {
    page.officerBadgeChoice = false;
    page.badgeOrderSelected = false;
    return;
  }
  const { state } = page;
  const { kind } = state.inputMode;
  if (page.orderPlacement.draft || page.quickDefense.pending) return;
  if (kind !== 'formation' && kind !== 'joint_defense') return;
  // Looked up before the selection is cleared, because the status line still needs the name.
  const formation = state.formations.find(({ id }) => id === state.selectedFormation);
  closeBadgeChoice(page);
  cancelInput(state);
  chooseFormation(state, null);
  leaveCommandCleanScreen(page);
  globalThis.OrvaneRiVoMobile?.hideActions?.();
  updateInput(page);
  if (formation) status(page, '未选目标', `${regimentName(formation)}照原命令行动`);
}
