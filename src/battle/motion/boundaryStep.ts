// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, Point } from '../state/battleTypes';

export function boundaryStep(a: Actor, point: Point): Point {
  return point;
}
