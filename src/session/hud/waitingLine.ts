import { displayName } from '../../battle/match/matchResult';
import type { BattlePage } from '../../page/pageState';

/** Under which name the player is here, and what he is connected to. */
export function waitingLine({ state, lobbyUI }: BattlePage): string {
  const lobby = lobbyUI?.getState();
  const profile = lobby?.profile as { name?: unknown } | undefined;
  if (state.network) {
    const name = state.network.spectator ? '观战' : displayName(profile?.name);
    return `${name} · ${lobbyUI?.ready ? '战局已连接' : '连接恢复中'}`;
  }
  if (lobby?.player) return `${displayName(profile?.name)} · 大厅已连接`;
  return `${displayName(state.playerName)} · 本机游戏`;
}
