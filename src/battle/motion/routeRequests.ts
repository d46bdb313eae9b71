// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, Point } from '../state/battleTypes';

export function routeTo(s: BattleState, a: Actor, p?: Point | null, rush = false, urgent = false): void {}

export function directWaypoints(a: Actor, end: Point): Point[] {
  return [];
}
