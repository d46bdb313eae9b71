import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { findNeighbours, radius } from './actorSeparation';
import { cellKey, moveBeside, type Obstacle, type ObstacleWorld, overlaps, PASSING } from './obstacleWorld';
import { noteProgress, squeezesPast } from './patience';

/** How a runtime saves work when it steers. */
export interface SteeringHabit {
  /** Seconds of battle time for which a result holds. */
  keepSeconds: number;
}

const LONGEST_STEP = 70;
/** From so far away an actor begins to go round what stands in his way. */
const LOOK_AHEAD = 160;
/** Whoever is smaller finds a way between any two obstacles. */
const VEHICLE_RADIUS = 18;
/** Distance between the places at which he looks. */
const SAMPLE_STEP = 32;

/** The point to head for while an earlier result for the same waypoint holds. */
export function keptSteering(s: BattleState, a: Actor, p: Point): Point | null {
  const kept = a.localSteering;
  if (!kept || kept.px !== p.x || kept.py !== p.y || s.elapsed >= kept.until) return null;
  return { x: a.x + kept.dx, y: a.y + kept.dy };
}

/** The point to head for on the way to the waypoint `p`: round obstacles, and past the neighbours. */
export function steerAround(
  s: BattleState,
  w: ObstacleWorld,
  a: Actor,
  p: Point,
  habit: SteeringHabit,
): Point {
  moveBeside(w, p, radius(a));
  const toX = p.x - a.x;
  const toY = p.y - a.y;
  const length = Math.sqrt(toX * toX + toY * toY) || 1;
  const offset = { x: toX / length, y: toY / length };
  passObstacle(w, a, offset, p, Math.min(length, LOOK_AHEAD));
  noteProgress(s, a, p, length);
  if (!squeezesPast(s, a)) passNeighbours(w, a, offset);
  const reach = Math.min(LONGEST_STEP, length);
  offset.x *= reach;
  offset.y *= reach;
  const until = s.elapsed + habit.keepSeconds;
  a.localSteering = { px: p.x, py: p.y, dx: offset.x, dy: offset.y, until };
  offset.x += a.x;
  offset.y += a.y;
  return offset;
}

/** Turns the direction past what stands in the way: on the nearer side, and then on the same one until he is round. */
function passObstacle(w: ObstacleWorld, a: Actor, way: Point, p: Point, reach: number): void {
  const r = radius(a) + PASSING;
  const obstacle = firstInWay(w, a, way, r, reach);
  if (!obstacle) return;
  const last = a.localSteering;
  const isUnderway = last?.px === p.x && last.py === p.y;
  const before = isUnderway
    ? Math.atan2(way.x * last.dy - way.y * last.dx, way.x * last.dx + way.y * last.dy)
    : 0;
  let left = 0;
  let right = 0;
  for (const circle of r < VEHICLE_RADIUS ? [obstacle] : obstacle.block) {
    const dx = circle.x - a.x;
    const dy = circle.y - a.y;
    const bearing = Math.atan2(way.x * dy - way.y * dx, way.x * dx + way.y * dy);
    const width = Math.asin(Math.min(1, (circle.radius + r) / Math.sqrt(dx * dx + dy * dy)));
    left = Math.min(left, bearing - width);
    right = Math.max(right, bearing + width);
  }
  const turn = before - left < right - before ? left : right;
  const cos = Math.cos(turn);
  const sin = Math.sin(turn);
  const { x, y } = way;
  way.x = x * cos - y * sin;
  way.y = x * sin + y * cos;
}

function firstInWay(w: ObstacleWorld, a: Actor, way: Point, r: number, reach: number): Obstacle | null {
  for (let along = 0; along < reach + SAMPLE_STEP; along += SAMPLE_STEP) {
    const near = w.obstacles[cellKey(a.x + way.x * along, a.y + way.y * along)];
    if (!near) continue;
    let first: Obstacle | null = null;
    let shortest = reach;
    for (const obstacle of near) {
      const entry = entryOf(obstacle, a, way, r);
      if (entry >= shortest) continue;
      shortest = entry;
      first = obstacle;
    }
    if (first) return first;
  }
  return null;
}

/** How far away the actor would run into an obstacle. Whoever stands in one already walks out of it. */
function entryOf(obstacle: Obstacle, a: Actor, way: Point, r: number): number {
  const dx = obstacle.x - a.x;
  const dy = obstacle.y - a.y;
  const along = dx * way.x + dy * way.y;
  if (along <= 0) return Number.POSITIVE_INFINITY;
  const aside = dx * way.y - dy * way.x;
  const room = (obstacle.radius + r) ** 2 - aside * aside;
  if (room <= 0 || overlaps(obstacle, a.x, a.y, r - PASSING)) return Number.POSITIVE_INFINITY;
  return along - Math.sqrt(room);
}

/**
 * Bends the direction away from close neighbours and to the right of those ahead, but never back. Everybody passes on
 * the same side, so two actors who meet head on get by.
 */
function passNeighbours(w: ObstacleWorld, a: Actor, way: Point): void {
  const own = radius(a);
  const near = findNeighbours(w, a, a.x, a.y);
  const { x, y } = way;
  let ahead = 0;
  let aside = 0;
  for (const other of near) {
    const r = own + radius(other) + 14;
    const dx = other.x - a.x;
    const dy = other.y - a.y;
    const along = dx * x + dy * y;
    const across = dy * x - dx * y;
    const d2 = dx * dx + dy * dy;
    if (d2 > 0.01 && d2 < r * r) {
      const d = Math.sqrt(d2);
      const weight = (r - d) / r / d;
      ahead -= along * weight;
      aside -= across * weight;
    }
    if (along > 0 && along < r + 36 && Math.abs(across) < r * 0.8) aside += 0.65 * (1 - along / (r + 36));
  }
  const forward = 1 + Math.max(-MOST_BRAKING, Math.min(0, 0.8 * ahead));
  const sideways = Math.max(-MOST_BEND, Math.min(MOST_BEND, 0.8 * aside));
  way.x = x * forward - y * sideways;
  way.y = y * forward + x * sideways;
}

const MOST_BRAKING = 0.5;
const MOST_BEND = 1;
