import type { Actor, Point } from '../../records/battleTypes';
import { radius } from './actorSeparation';
import { cellKey, type ObstacleWorld, overlaps } from './obstacleWorld';

/** Distance between the places at which an actor looks for obstacles. */
const SAMPLE_STEP = 32;
/** Whoever would only graze an obstacle slides along it: so much of his radius counts. */
const CORE = 0.75;
/** How far actors keep from what they slide along. */
const GAP = 0.1;

/** Whether the actor would run into something on his straight way to the point, no further ahead than `reach`. */
export function standsInWay(w: ObstacleWorld, a: Actor, to: Point, reach: number): boolean {
  const r = radius(a) + GAP;
  const length = Math.hypot(to.x - a.x, to.y - a.y) || 1;
  const x = (to.x - a.x) / length;
  const y = (to.y - a.y) / length;
  const end = Math.min(length, reach);
  let isGrazed = false;
  for (let along = 0; along < end + SAMPLE_STEP; along += SAMPLE_STEP) {
    const near = w.byCell[cellKey(a.x + x * along, a.y + y * along)];
    if (!near) continue;
    for (const circle of near) {
      const dx = circle.x - a.x;
      const dy = circle.y - a.y;
      const ahead = dx * x + dy * y;
      if (ahead <= 0) continue;
      const aside = Math.abs(dx * y - dy * x);
      const room = (circle.radius + r) ** 2 - aside * aside;
      if (room <= 0 || ahead - Math.sqrt(room) >= end) continue;
      if (aside < circle.radius + CORE * r) return true;
      isGrazed = true;
    }
  }
  return isGrazed && leadsThroughNeck(w, a, x * end, y * end, 2 * r);
}

/** Whether a step leads between two obstacles that leave less than `room`. */
function leadsThroughNeck(w: ObstacleWorld, a: Point, dx: number, dy: number, room: number): boolean {
  for (const { first, second, width } of w.necks) {
    if (width >= room) continue;
    const x1 = first.x - a.x;
    const y1 = first.y - a.y;
    const x2 = second.x - a.x;
    const y2 = second.y - a.y;
    const before = dx * y1 - dy * x1;
    const behind = dx * y2 - dy * x2;
    if (before > 0 === behind > 0) continue;
    // How far along the step meets the line between the two.
    const along = (x1 * y2 - x2 * y1) / (behind - before);
    if (along > 0 && along < 1) return true;
  }
  return false;
}

/** Turns the way of whoever stands in an obstacle to the nearest side; between two, out of both. */
export function leaveObstacles(w: ObstacleWorld, a: Actor, way: Point): void {
  const near = w.byCell[cellKey(a.x, a.y)];
  if (!near) return;
  const r = radius(a);
  let x = 0;
  let y = 0;
  for (const circle of near) {
    if (!overlaps(circle, a.x, a.y, r)) continue;
    const d = Math.hypot(a.x - circle.x, a.y - circle.y) || 1;
    x += (a.x - circle.x) / d;
    y += (a.y - circle.y) / d;
  }
  const length = Math.hypot(x, y);
  if (length < 0.001) return;
  way.x = x / length;
  way.y = y / length;
}
