// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, DamageContext, DamageResult } from '../state/battleTypes';

export function damageUnit(
  s: BattleState,
  a: Actor,
  amount: number,
  context: DamageContext = {},
): DamageResult {
  return { applied: 0, killed: false, losses: {} };
}
