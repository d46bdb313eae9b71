import type { BattleState } from '../records/battleTypes';

/** Whether the viewer gives the orders in this battle now: it is no replay, and no one else's. */
export function isCommanded({
  phase,
  isReplay,
  delegated,
  network,
}: Pick<BattleState, 'phase' | 'isReplay' | 'delegated' | 'network'>): boolean {
  return phase === 'running' && !isReplay && !delegated && !network?.spectator;
}
