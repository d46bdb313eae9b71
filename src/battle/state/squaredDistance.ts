import type { Point } from './battleTypes';

/** For comparing distances: `squaredDistance(a, b) < 90 * 90` needs no root. */
export function squaredDistance(a: Point, b: Point): number {
  const dx = a.x - b.x;
  const dy = a.y - b.y;
  return dx * dx + dy * dy;
}

export function isWithin(a: Point, b: Point, distance: number): boolean {
  return squaredDistance(a, b) <= distance * distance;
}
