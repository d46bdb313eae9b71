// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

import type { Target, TargetList } from '../fire/combatTargets';
import type { Actor, BattleState } from '../state/battleTypes';

export function defendingInfantry(s: BattleState, u: Actor): boolean {
  return false;
}

export function defensiveManeuver(
  s: BattleState,
  u: Actor,
  v: Actor | null,
  targets: TargetList,
  contact: Target | null,
): void {}
