import type { Point } from '../../records/battleTypes';
import type { MovementType } from '../../records/navigatorTypes';
import { passable } from './passability';
import { nearest } from './pathGrid';

/** The point itself, or passable ground near it. */
export function standingPlace(point: Point, type: MovementType): Point {
  return passable(point.x, point.y, type) ? point : nearest(point, type);
}
