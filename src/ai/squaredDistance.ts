/*
 * Compares distances by their squares; a point exactly at the limit still counts as within it.
 */
import type { Point } from '../battle/state/battleTypes';

/** For comparing distances without a root. */
export function squaredDistance(a: Point, b: Point): number {
  const dx = a.x - b.x;
  const dy = a.y - b.y;
  return dx * dx + dy * dy;
}

export function isWithin(a: Point, b: Point, distance: number): boolean {
  return squaredDistance(a, b) <= distance * distance;
}
