// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState } from '../state/battleTypes';
import type { TargetList } from './combatTargets';

export function throwGrenade(s: BattleState, a: Actor, targets: TargetList): boolean {
  return false;
}
