/*
 * Switches the page between its launch and deployment dialogs. Both quiet the battle first, then
 * refresh the delegated list and close other dialogs before showing their own.
 */
import { closeDialogs, openDialogs, showDialog } from '../page/dialogs';
import type { BattlePage } from '../page/pageState';
import { renderDelegated } from './hosting/hostedLists';
import { quietBattle } from './quietBattle';
import { startNotice } from './startNotice';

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
  // Spares the deployment dialog itself, so a repeated call does not close it in between.
  for (const dialog of openDialogs()) if (dialog.id !== 'deploymentDialog') dialog.close();
  showDialog('deploymentDialog');
}

export function returnToLaunch(page: BattlePage): void {
  page.lobbyUI?.cancelEntry();
  startNotice(page, '');
  launchDialog(page);
}
