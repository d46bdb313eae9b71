import { isScreenClean, onCleanScreen, setScreenClean } from '../../page/cleanScreen';
import { redrawView, wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import { clearOfficerEra } from '../orders/dropChoices';
import { clearFrontInteraction, watchTouchedControls } from './raisedControls';

/** The listeners of the clean screen and of the touched group of controls. */
export function installCleanScreen(page: BattlePage): void {
  watchTouchedControls(page);
  onCleanScreen((clean) => followCleanScreen(page, clean));
}

/** Gives the whole screen to the map while the point of a command is being chosen. */
export function enterCommandCleanScreen(page: BattlePage): void {
  page.commandCleanHold = true;
  document.body.classList.add('command-clean');
  if (!isScreenClean()) setScreenClean(true);
}

/** The point is given, or not wanted any more: the controls come back. A screen that the player has cleared stays so. */
export function leaveCommandCleanScreen(page: BattlePage): void {
  if (!page.commandCleanHold) return;
  releaseHold(page);
  setScreenClean(false);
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

function followCleanScreen(page: BattlePage, clean: boolean): void {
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
