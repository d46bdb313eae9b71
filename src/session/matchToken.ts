import { finishDeparture as endByDeparture } from '../battle/match/matchResult';
import { hideDeploymentCue } from '../page/deploymentCue';
import { deviceStorage } from '../page/deviceStorage';
import { openDialogs } from '../page/dialogs';
import { isServerBattle } from '../page/pageActivity';
import type { BattlePage } from '../page/pageState';
import { roomMode } from '../page/roomMode';
import { status } from '../page/statusLine';
import type { BattleState } from '../records/battleTypes';
import { activateBattle } from './activateBattle';
import { updateUI } from './hud/hudPass';
import { writeSolo } from './localSave';
import { forgetClaims } from './matchClaim';
import { finishRecording } from './releaseBattle';
import { receiveResult } from './sharedBattle/receivedResult';

/** Gets the token by which the battle that begins counts for the player. The same identity keeps its token. */
export function beginPointsMatch(page: BattlePage, identity?: string | null): void {
  clearTimeout(page.disconnectTimer);
  if (identity && identity === page.rewardIdentity && page.rewardToken) return;
  const { state, account } = page;
  page.rewardIdentity = identity ?? null;
  const competitive = isServerBattle(state) && !state.network?.local;
  const mode = competitive ? rewardMode() : 'solo';
  page.rewardToken = account.beginMatch(identity, competitive, mode) || null;
  forgetClaims(page);
  if (!page.rewardToken) {
    status(page, '战绩未登记', '本机未能建立新的结算记录', 'warning');
    return;
  }
  if (competitive) writeSolo(page, true);
  if (!competitive || globalThis.OrvDirectGame?.direct?.client?.active) page.lobbyUI?.forgetWorld();
}

/** Ends a rewarded battle because somebody left it. */
export function finishDeparture(
  page: BattlePage,
  won: boolean,
  { disconnected = false, teammateLeft = false } = {},
): void {
  clearTimeout(page.disconnectTimer);
  const { state } = page;
  // Whoever watches has no part in it. His token is that of a battle of his own.
  if (!page.rewardToken || state.result || state.isReplay || state.network?.spectator) return;
  page.hosting?.take(state);
  page.keptForRoom = false;
  const ended: BattleState = state;
  // A page is told what both sides of a shared battle have lost, and not by whom.
  if (isServerBattle(state)) ended.defeatScoreLosses = [state.losses, state.enemyLosses];
  if (!endByDeparture(state, won, disconnected)) return;
  ended.delegated = null;
  ended.result = receiveResult(ended, ended.result);
  // For a teammate who left, nobody is to blame who stayed.
  if (teammateLeft && ended.result) ended.result.abandoned = false;
  for (const dialog of openDialogs()) dialog.close();
  // It may still ask for goals.
  hideDeploymentCue(page);
  page.resultPresented = false;
  activateBattle(page);
  finishRecording(page, state);
  page.audio?.stop();
  updateUI(page);
}

function rewardMode(): string {
  return roomMode() || deviceStorage.getItem('orv.room.mode') || 'direct';
}
