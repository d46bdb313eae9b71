import type { Point } from '../records/battleTypes';

export function distance(a: Point, b: Point): number {
  return Math.hypot(a.x - b.x, a.y - b.y);
}

/** For comparing distances: `squaredDistance(a, b) < 90 * 90` needs no root. */
export function squaredDistance(a: Point, b: Point): number {
  const dx = a.x - b.x;
  const dy = a.y - b.y;
  return dx * dx + dy * dy;
}

export function isWithin(a: Point, b: Point, distance: number): boolean {
  return squaredDistance(a, b) <= distance * distance;
}

/**
 * The same for a way that is known by its parts. Loops over everybody ask this one: `isWithin` is asked for so
 * many kinds of records that it reads each of them slowly.
 */
export function isShort(dx: number, dy: number, distance: number): boolean {
  return dx * dx + dy * dy <= distance * distance;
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

/** Null without any points. */
export function middleOf(points: readonly Point[]): Point | null {
  if (points.length === 0) return null;
  let x = 0;
  let y = 0;
  for (const point of points) {
    x += point.x;
    y += point.y;
  }
  return { x: x / points.length, y: y / points.length };
}
