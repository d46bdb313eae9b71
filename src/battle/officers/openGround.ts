import { nearest } from '../../rules/battlefield/pathGrid';
import type { Point } from '../state/battleTypes';

/** Where a formation can go that is sent to a point. */
export function openGround(p: Point): Point {
  const { x, y } = nearest(p);
  return { x, y };
}
