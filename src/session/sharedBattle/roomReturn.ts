import { OrvaneRiVoDesignModel } from '../../battle/battleModel';
import { closeDialogs, isOpen } from '../../page/dialogs';
import type { BattlePage } from '../../page/pageState';
import { deploymentDialog } from '../battleDialogs';
import { updateUI } from '../hud/hudPass';
import { pause } from '../pauseBattle';
import { quietBattle } from '../quietBattle';
import { releaseShown } from '../releaseBattle';
import { leaveReplay } from '../replayBridge';
import { showBattle } from '../showBattle';

/** From the rooms to the choices before a battle. */
export function returnDeployment(page: BattlePage): void {
  suspendForRoom(page);
  page.lobbyUI?.leaveBattle();
  if (page.state !== page.quietState) {
    const { network, result, phase } = page.state;
    if (network || result || phase !== 'deployment') showFreshBattle(page);
    if (page.state.phase !== 'deployment') return;
  }
  if (!isOpen('deploymentDialog')) deploymentDialog(page);
}

/** A shared battle is left behind; one of the player's own waits for him. */
export function returnHome(page: BattlePage): void {
  suspendForRoom(page);
  if (page.state !== page.quietState) showFreshBattle(page);
}

/** A battle that went on for the player's stay in a room now waits in the list of hosted ones. */
function suspendForRoom(page: BattlePage): void {
  leaveReplay(page);
  quietBattle(page);
  page.keptForRoom = false;
}

/** An empty field behind the dialogs. */
export function showFreshBattle(page: BattlePage): void {
  releaseShown(page, page.state);
  showBattle(page, OrvaneRiVoDesignModel.create());
  page.networkMotion.clear();
  pause(page, false);
  closeDialogs('resultDialog', 'matchActionDialog', 'delegatedDialog', 'hostDialog');
  updateUI(page);
}
