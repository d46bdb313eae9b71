// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState } from '../state/battleTypes';
import type { Target, TargetList } from './combatTargets';

export function chooseTarget(
  a: Actor,
  targets: TargetList,
  s: BattleState,
  attackRange = a.attackRange,
  antiArmor = false,
): Target | null {
  return null;
}

export function armorContact(s: BattleState, a: Actor, targets: TargetList): Target | null {
  return null;
}

export function orientUnits(s: BattleState): void {}
