/*
 * Lets a step that ends well inside the outline through at once. For others it measures how far
 * the actor would go once constrain has moved the point, and searches for a shorter step only if
 * that is farther than proposed. The result may itself lie outside, so it still has to be
 * constrained.
 */
import type { Actor, Point } from '../../records/battleTypes';
import { constrain, isWellInside } from '../../rules/battlefield/battlefieldOutline';

/** The point to step to, so that a step over the edge never becomes a longer slide along it. */
export function boundaryStep(a: Actor, point: Point): Point {
  return isWellInside(point.x, point.y) ? point : shortened(a, point, constrain(point));
}

function shortened(a: Actor, point: Point, inside: Point): Point {
  if (inside.x === point.x && inside.y === point.y) return point;
  const budget = distanceTo(a, point);
  if (distanceTo(a, inside) <= budget) return point;

  // If no tried share fits the budget, the actor stays where it is.
  let best: Point = { x: a.x, y: a.y };
  let low = 0;
  let high = 1;
  // Tries half the step first, then 0.75 of it if that fitted or 0.25 if not; twelve rounds narrow
  // the share to 1/4096.
  for (let halving = 0; halving < 12; halving++) {
    const middle = (low + high) / 2;
    const tried = constrain({ x: a.x + (point.x - a.x) * middle, y: a.y + (point.y - a.y) * middle });
    if (distanceTo(a, tried) <= budget) {
      best = tried;
      low = middle;
    } else {
      high = middle;
    }
  }
  return best;
}

function distanceTo(a: Point, b: Point): number {
  return Math.hypot(b.x - a.x, b.y - a.y);
}
