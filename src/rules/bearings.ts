import type { Point } from '../records/battleTypes';

/** From one place of a spiral to the next: at this angle its turns never line up. */
export const GOLDEN_ANGLE = 2.39996;

/** The direction in which one point sees another. */
export function bearing(from: Point, to: Point): number {
  return Math.atan2(to.y - from.y, to.x - from.x);
}

/** Brings an angle into (−π, π]. */
export function wrap(angle: number): number {
  return Math.atan2(Math.sin(angle), Math.cos(angle));
}

/** Brings an angle in degrees into [−180, 180). */
export function wrapDegrees(angle: number): number {
  return (((angle % 360) + 540) % 360) - 180;
}

/** The point `along` a direction from `p` and `side` to its right. */
export function offset(p: Point, direction: number, along: number, side = 0): Point {
  const cos = Math.cos(direction);
  const sin = Math.sin(direction);
  return { x: p.x + along * cos - side * sin, y: p.y + along * sin + side * cos };
}
