import type { Point } from '../records/battleTypes';
import { WIDTH } from '../rules/battlefield/battlefieldLayout';

/**
 * Where the guns of a site look while nothing comes: to the enemy's end of the map. The place alone tells which one
 * that is, because in a shared battle all players see themselves as the first side.
 */
export function restingHeading({ x }: Pick<Point, 'x'>): number {
  return x > WIDTH / 2 ? Math.PI : 0;
}
