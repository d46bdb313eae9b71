import { delegate } from '../../battle/officers/delegation';
import { cancelInput } from '../../battle/state/selection';
import { applyPersonalCurrent } from '../../map/orders/personalLoadout';
import { askForGoals } from '../../page/deploymentCue';
import { openDialogs } from '../../page/dialogs';
import { showBattleNotice } from '../../page/notices';
import { isServerBattle, wake } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { roomMode } from '../../page/roomMode';
import { activateBattle, rejoinDrill } from '../activateBattle';
import { updateUI } from '../hud/hudPass';
import { reclaimSave, writeSolo } from '../localSave';
import { finishDeparture } from '../matchToken';
import { pause } from '../pauseBattle';
import { renderDelegated } from './hostedLists';
import { takeBack } from './takeBack';

/** "保留战局": the player goes to the room, and his officers fight on. */
export function onHostMatchAction(page: BattlePage): void {
  const keep = element('hostMatchAction', HTMLButtonElement);
  if (page.pendingMatchAction?.action !== 'new' || keep.disabled) return;
  element('matchActionDialog', HTMLDialogElement).close();
  const isOwn = !isServerBattle(page.state);
  // One between devices that was cut goes on only from its room, when everybody is back there.
  page.keptForRoom = isOwn || page.lobbyUI?.active === true;
  if (isOwn) {
    prepareHost(page);
    page.hosting?.add(page.state);
    writeSolo(page);
  } else if (page.keptForRoom) {
    applyPersonalCurrent(page, page.account.loadout());
  }
  pause(page, false);
  page.lobbyUI?.open(roomMode() ?? 'direct');
  // One of his own that asks for its first goals waits for him.
  if (page.keptForRoom && page.state.phase === 'running') {
    showBattleNotice(page, '已由副官和军长托管，请尽快返回游戏', 'warning');
  }
}

/** Hands the battle on display to the computer. It stays on display. */
export function prepareHost(page: BattlePage): void {
  const { state } = page;
  if (!state.delegated) delegate(state);
  page.historyUI?.archive.resume(state);
  page.orderPlacement.cancel();
  cancelInput(state);
  renderDelegated(page);
  pause(page, false);
  wake(page);
}

/** From the room back to the battle that was kept. Answers false when there is none. */
export function returnHosted(page: BattlePage): boolean {
  const { state, lobbyUI } = page;
  const kept = page.keptForRoom;
  page.keptForRoom = false;
  // Something else has taken the place of the battle that was kept.
  if (!kept || state.isReplay || state.phase === 'deployment' || state.phase === 'closed') return false;
  if (isServerBattle(state) && !lobbyUI?.active) {
    // Its line was closed for the rooms. The battle comes when there is a new one, and until then it stays kept.
    page.keptForRoom = Boolean(lobbyUI?.rejoinWorld());
    return page.keptForRoom;
  }
  for (const dialog of openDialogs()) dialog.close();
  page.hosting?.take(state);
  takeBack(page);
  rejoinDrill(page);
  if (!isServerBattle(state)) void reclaimSave(page);
  else if (!state.result) applyPersonalCurrent(page, page.account.loadout());
  activateBattle(page);
  pause(page, false);
  askForGoals(page);
  updateUI(page);
  wake(page);
  return true;
}

/**
 * What goes on unseen is saved like the battle on display. One that only waits was saved when it was left: by now
 * another page may have a newer one.
 */
export function saveHostedSolo(page: BattlePage): void {
  const { hosting, saveBusy } = page;
  if (hosting && hosting.running.length > 0 && !saveBusy) writeSolo(page);
}

/** The room starts another battle: the kept one is lost by leaving it. */
export function onReplaceHosted(page: BattlePage): void {
  if (page.keptForRoom) {
    finishDeparture(page, false);
    element('resultDialog', HTMLDialogElement).close();
  }
  page.keptForRoom = false;
}
