// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, Era, Point } from '../state/battleTypes';

export function pairEscorts(s: BattleState, groupEra: Era | null = null): void {}

export function escortPoint(u: Actor, v: Actor, atGoal = false): Point {
  return { x: v.x, y: v.y };
}
