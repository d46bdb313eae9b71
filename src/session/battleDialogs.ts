import { wake } from '../page/pageActivity';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import { activateBattle } from './activateBattle';
import { renderDelegated } from './hosting/hostedLists';
import { updateUI } from './hud/hudPass';
import { askForGoals } from './openingCue';
import { pause } from './pauseBattle';
import { quietBattle } from './quietBattle';
import { requestStart, startNotice } from './startBattle';

export function launchDialog(page: BattlePage): void {
  quietBattle(page);
  closeDialogs('deploymentDialog', 'resultDialog', 'matchActionDialog', 'delegatedDialog', 'hostDialog');
  renderDelegated(page);
  showDialog('launchDialog');
}

export function deploymentDialog(page: BattlePage): void {
  quietBattle(page);
  page.setup?.reset();
  renderDelegated(page);
  for (const dialog of openDialogs()) if (dialog.id !== 'deploymentDialog') dialog.close();
  showDialog('deploymentDialog');
}

/** Straight into a battle, with a drawn opponent and without a look at earlier choices. */
export function quickStart(page: BattlePage): void {
  page.setup?.reset({ quick: true });
  requestStart(page);
}

export function resumeLocalBattle(page: BattlePage): void {
  closeDialogs('launchDialog', 'deploymentDialog', 'resultDialog');
  activateBattle(page);
  pause(page, false);
  askForGoals(page);
  updateUI(page);
  page.viewDirty = true;
  wake(page);
}

export function returnToLaunch(page: BattlePage): void {
  page.lobbyUI?.cancelEntry();
  startNotice(page, '');
  launchDialog(page);
}

/** Modal, unless it is open already. */
export function showDialog(id: string): void {
  const dialog = element(id, HTMLDialogElement);
  if (!dialog.open) dialog.showModal();
}

/** Closes those that this page has. */
export function closeDialogs(...ids: string[]): void {
  for (const dialog of openDialogs()) if (ids.includes(dialog.id)) dialog.close();
}

export function openDialogs(): HTMLDialogElement[] {
  return [...document.querySelectorAll<HTMLDialogElement>('dialog[open]')];
}
