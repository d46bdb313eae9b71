import type { Point } from '../battle/state/battleTypes';

/** The direction in which one point sees another. */
export function bearing(from: Point, to: Point): number {
  return Math.atan2(to.y - from.y, to.x - from.x);
}

/** The point `along` a direction from `p` and `side` to its right. */
export function offset(p: Point, direction: number, along: number, side = 0): Point {
  const cos = Math.cos(direction);
  const sin = Math.sin(direction);
  return { x: p.x + along * cos - side * sin, y: p.y + along * sin + side * cos };
}
