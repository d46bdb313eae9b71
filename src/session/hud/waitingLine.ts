import { displayName } from '../../battle/match/matchResult';
import { isServerBattle } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import { writeReadout } from '../../page/writeChanges';

/** Under which name the player is here, and what he is connected to. */
export function waitingLine({ state, lobbyUI }: BattlePage): string {
  const lobby = lobbyUI?.getState();
  const profile = lobby?.profile as { name?: unknown } | undefined;
  if (state.network) {
    const { player, spectator } = state.network;
    // Between devices there is no lobby that knows him.
    const seat = state.networkRoster?.find((member) => member.player === player);
    const name = spectator ? '观战' : displayName(profile?.name ?? seat?.name);
    return `${name} · ${lobbyUI?.ready ? '战局已连接' : '连接恢复中'}`;
  }
  if (lobby?.player) return `${displayName(profile?.name)} · 大厅已连接`;
  return `${displayName(state.playerName)} · 本机游戏`;
}

/** What was measured of a line to others would stay there when the player fights alone again. */
export function forgetLine({ state }: BattlePage): void {
  if (isServerBattle(state)) return;
  writeReadout('serverLatency', '单机');
  writeReadout('serverTraffic', '');
  writeReadout('serverTrafficTotal', '');
}
