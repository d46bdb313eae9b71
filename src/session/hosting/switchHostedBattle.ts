import { delegate } from '../../battle/officers/delegation';
import { closeDialogs } from '../../page/dialogs';
import { isServerBattle, wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import type { BattleState } from '../../records/battleTypes';
import { isCommanded } from '../../rules/commandedBattle';
import { activateBattle, rejoinDrill } from '../activateBattle';
import { launchDialog } from '../battleDialogs';
import { updateUI } from '../hud/hudPass';
import { forgetSolo, reclaimSave } from '../localSave';
import { beginPointsMatch } from '../matchToken';
import { pause } from '../pauseBattle';
import { disposeState, finishRecording } from '../releaseBattle';
import { leaveReplay } from '../replayBridge';
import { resetMatch } from '../resetBattle';
import { showBattle } from '../showBattle';
import { hostList, isHandedOver } from './hostedBattles';
import { renderDelegated } from './hostedLists';
import { takeBack } from './takeBack';

const QUESTION = '丢弃本局并切换战局？战绩会保留。';

/** Shows a hosted battle. With `takeover` the player commands it again, else he only watches. */
export function switchHost(page: BattlePage, match: BattleState, takeover: boolean): void {
  leaveReplay(page);
  const { state } = page;
  if (match === state) {
    stayWithBattle(page, takeover);
    return;
  }
  if (isCommanded(state) && !confirm(QUESTION)) return;
  if (!page.hosting || !hostList(page).includes(match)) {
    renderDelegated(page);
    return;
  }
  // Its line would take the orders for this one, and the next whole view of it this one's place.
  if (isServerBattle(state)) page.lobbyUI?.leaveBattle();
  releaseCurrent(page);
  page.hosting.take(match);
  page.historyUI?.archive.resume(match);
  showBattle(page, match);
  // The result of a battle that he watched meanwhile has used the token up: without one this battle can't be saved.
  if (!page.rewardToken) beginPointsMatch(page, page.rewardIdentity);
  if (takeover) {
    takeBack(page);
    void reclaimSave(page);
  } else delegate(match);
  rejoinDrill(page);
  closeDialogs(
    'launchDialog',
    'deploymentDialog',
    'gameLobbyDialog',
    'offlineWorld',
    'delegatedDialog',
    'hostDialog',
  );
  pause(page, false);
  activateBattle(page);
  updateUI(page);
  renderDelegated(page);
}

/** The player ends a battle of the list for good. */
export function endHost(page: BattlePage, match: BattleState): void {
  forgetHosted(page);
  if (match !== page.state) {
    page.hosting?.end(match);
    return;
  }
  page.hosting?.take(match);
  finishRecording(page, match);
  match.delegated = null;
  closeDialogs('delegatedDialog', 'hostDialog');
  resetMatch(page, launchDialog);
  renderDelegated(page);
}

/** What is ended in the list must not come back as the last battle. */
export function forgetHosted(page: BattlePage): void {
  const { rewardToken } = page;
  void forgetSolo(page, ({ token }) => token === rewardToken);
  page.lobbyUI?.endHomeDrill();
}

function stayWithBattle(page: BattlePage, takeover: boolean): void {
  if (takeover) takeBack(page);
  rejoinDrill(page);
  closeDialogs('delegatedDialog', 'hostDialog');
  renderDelegated(page);
  if (page.battleQuiet) activateBattle(page);
  pause(page, false);
  wake(page);
}

/** A battle that the computer has goes on unseen; any other ends here. */
function releaseCurrent(page: BattlePage): void {
  const { state, hosting } = page;
  if (!isServerBattle(state) && isHandedOver(state)) {
    if (hosting?.add(state) || hostList(page).includes(state)) return;
  }
  finishRecording(page, state);
  disposeState(page, state);
}
