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

/** Gives the whole screen to the map for the point of a command, until `isPointGiven` and a press on the map. */
export function enterCommandCleanScreen(page: BattlePage): void {
  page.commandCleanHold = true;
  document.body.classList.add('command-clean');
  if (!isScreenClean()) setScreenClean(true);
}

/** Brings the controls back. A screen that the player has cleared by himself stays as it is. */
export function leaveCommandCleanScreen(page: BattlePage): void {
  if (!page.commandCleanHold) return;
  releaseHold(page);
  setScreenClean(false);
}

/** The command has its point, or needs none any more: the next press on the map brings the controls back. */
export function isPointGiven(page: BattlePage): boolean {
  return page.commandCleanHold && !waitsForPoint(page);
}

export function waitsForPoint({ networkSignal, state }: BattlePage): boolean {
  return networkSignal !== null || state.inputMode.kind !== 'none';
}

/** Whether the next tap on the map means a place for something. */
export function hasMapPointSelection(page: BattlePage): boolean {
  return (
    page.commandCleanHold ||
    page.orderPlacement.draft !== null ||
    (page.badgeOrderSelected && !page.officerBadgeChoice) ||
    waitsForPoint(page)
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
  document.body.classList.remove('command-clean', 'command-clean-ready');
}
