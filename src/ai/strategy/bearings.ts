import type { Point } from '../../battle/state/battleTypes';

/** The point `along` a direction from `p` and `side` to its right. */
export function offset(p: Point, direction: number, along: number, side = 0): Point {
  const cos = Math.cos(direction);
  const sin = Math.sin(direction);
  return { x: p.x + along * cos - side * sin, y: p.y + along * sin + side * cos };
}

export function bearing(from: Point, to: Point): number {
  return Math.atan2(to.y - from.y, to.x - from.x);
}

export function distance(a: Point, b: Point): number {
  return Math.hypot(a.x - b.x, a.y - b.y);
}

/** The first of the nearest ones. */
export function nearestTo<T extends Point>(places: readonly T[], p: Point): T | undefined {
  let nearest: T | undefined;
  let shortest = Number.POSITIVE_INFINITY;
  for (const place of places) {
    const away = distance(place, p);
    if (away >= shortest) continue;
    nearest = place;
    shortest = away;
  }
  return nearest;
}
