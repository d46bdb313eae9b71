import { redrawView, wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import { clearOfficerEra } from '../orders/dropChoices';
import { clearFrontInteraction, watchTouchedControls } from './raisedControls';

// The clean screen has two owners: the player's own switch, and the commands that ask for a point of the map. The
// body's class is the truth for both, and each change of it is told to the other by an event of the window.

const EVENT = 'orv-clean-screen';

/** The listeners of the clean screen and of the touched group of controls. */
export function installCleanScreen(page: BattlePage): void {
  watchTouchedControls(page);
  window.addEventListener(EVENT, (event) => {
    onCleanScreen(page, (event as CustomEvent<boolean>).detail === true);
  });
}

/** Gives the whole screen to the map while the point of a command is being chosen. */
export function enterCommandCleanScreen(page: BattlePage): void {
  const { classList } = document.body;
  page.commandCleanHold = true;
  classList.add('command-clean');
  if (classList.contains('clean-screen')) return;
  classList.add('clean-screen');
  announce(true);
}

/** The point is given, or not wanted any more: the controls come back. A screen that the player has cleared stays so. */
export function leaveCommandCleanScreen(page: BattlePage): void {
  if (!page.commandCleanHold) return;
  releaseHold(page);
  document.body.classList.remove('clean-screen');
  announce(false);
}

/** Whether the next tap on the map means a place for something. */
export function hasMapPointSelection(page: BattlePage): boolean {
  return (
    page.networkSignal !== null ||
    page.commandCleanHold ||
    page.orderPlacement.draft !== null ||
    (page.badgeOrderSelected && !page.officerBadgeChoice) ||
    page.state.inputMode.kind !== 'none'
  );
}

function announce(clean: boolean): void {
  window.dispatchEvent(new CustomEvent(EVENT, { detail: clean }));
}

function onCleanScreen(page: BattlePage, clean: boolean): void {
  page.cleanView = clean;
  if (clean) {
    globalThis.OrvaneRiVoMobile?.hideActions?.();
    clearOfficerEra(page);
  } else {
    releaseHold(page);
  }
  clearFrontInteraction(page);
  redrawView(page);
  wake(page);
}

function releaseHold(page: BattlePage): void {
  page.commandCleanHold = false;
  document.body.classList.remove('command-clean');
}
