// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState } from '../state/battleTypes';
import type { Target } from './combatTargets';

export function assaultArmor(
  s: BattleState,
  a: Actor,
  target: Target | null,
  hasDirectTarget: boolean,
): boolean {
  return false;
}
