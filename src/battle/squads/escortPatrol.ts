// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

import type { Target, TargetList } from '../fire/combatTargets';
import type { Actor, BattleState } from '../state/battleTypes';

export function escortPatrol(
  s: BattleState,
  u: Actor,
  v: Actor,
  targets: TargetList,
  contact: Target | null,
  context: unknown,
): boolean {
  return false;
}
