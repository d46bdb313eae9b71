import type { BattleState, Team } from '../records/battleTypes';

/** The viewer's team as the world numbers it: 1 has its barracks in the east, whatever he sees as his own side. */
export function worldTeam(state: Pick<BattleState, 'isReplay' | 'network' | 'bases'>): Team {
  if (!state.isReplay) return state.network?.team === 1 ? 1 : 0;
  // A recording keeps no viewer, but it knows who held which barracks.
  const own = state.bases.find((base) => base.team === 0)?.x ?? 0;
  const enemy = state.bases.find((base) => base.team === 1)?.x ?? Number.POSITIVE_INFINITY;
  return own > enemy ? 1 : 0;
}
