// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, EnemyGroup } from '../state/battleTypes';

export function aiView(s: BattleState): BattleState {
  return s;
}

export function planGroup(
  s: BattleState,
  f: EnemyGroup,
  difficulty: number,
  spotted: readonly Actor[],
): void {}
