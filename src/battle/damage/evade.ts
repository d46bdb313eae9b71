// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, DamageContext, Point } from '../state/battleTypes';

export function evade(s: BattleState, a: Actor, impact: Point, unknown: boolean): void {}

export function stationaryTankRetreat(s: BattleState, a: Actor, context: DamageContext): boolean {
  return false;
}
