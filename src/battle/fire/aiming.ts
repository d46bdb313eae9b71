// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, Point } from '../state/battleTypes';

export function aimReady(s: BattleState, a: Actor, target: Point & { id?: string }): boolean {
  return false;
}

export function combatHome(a: Actor, saved: Point): Point {
  return saved;
}

export function combatRush(a: Actor): boolean {
  return false;
}
