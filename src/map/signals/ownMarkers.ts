import type { BattlePage } from '../../page/pageState';
import type { MarkerEntry } from '../../page/state/signalState';
import { worldTeam } from '../../rules/worldTeam';

/** Whose markers a player's own are: in a battle of this device nobody has an id. */
export function ownPlayer({ state }: BattlePage): string {
  return state.network?.player ?? 'local';
}

export function isOwnMarker(page: BattlePage, { player }: MarkerEntry): boolean {
  return player === ownPlayer(page);
}

/** The world team that the marker stands for: a front line shows its teeth to the other one. */
export function markerTeam({ state }: BattlePage, { player, team }: MarkerEntry): number {
  // A commander's plan carries no team, and in a local drill the player counts as the left side wherever he stands.
  return player === 'commander' || state.localSession ? worldTeam(state) : (team ?? 0);
}
