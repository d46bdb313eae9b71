import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { distance } from '../distances';
import { findNeighbours, radius } from './actorSeparation';
import { wayRound } from './freeGround';
import { moveBeside, type ObstacleWorld } from './obstacleWorld';
import { leaveObstacles, standsInWay } from './passObstacle';
import { noteProgress, squeezesPast } from './patience';

/** How a runtime saves work when it steers. */
export interface SteeringHabit {
  /** Seconds of battle time for which a result holds. */
  keepSeconds: number;
}

const LONGEST_STEP = 70;
/** From so far away an actor begins to go round what stands in his way. */
const LOOK_AHEAD = 160;
/** How much neighbours can slow an actor down and turn him aside, in parts of his way ahead. */
const MOST_BRAKING = 0.5;
const MOST_BEND = 1;

/** The point to head for while an earlier result for the same waypoint holds. */
export function keptSteering(s: BattleState, a: Actor, p: Point): Point | null {
  const kept = a.localSteering;
  if (!kept || kept.px !== p.x || kept.py !== p.y || s.elapsed >= kept.until) return null;
  return { x: a.x + kept.dx, y: a.y + kept.dy };
}

/**
 * The point to head for on the way to the waypoint `p`: past the neighbours, and round what stands in the way. That
 * changes the actor's route.
 */
export function steerAround(
  s: BattleState,
  w: ObstacleWorld,
  a: Actor,
  p: Point,
  habit: SteeringHabit,
): Point {
  moveBeside(w, p, radius(a));
  const next = standsInWay(w, a, p, LOOK_AHEAD) ? goRound(w, a, p) : p;
  const toX = next.x - a.x;
  const toY = next.y - a.y;
  const length = Math.sqrt(toX * toX + toY * toY) || 1;
  const offset = { x: toX / length, y: toY / length };
  leaveObstacles(w, a, offset);
  noteProgress(s, a, length);
  if (!squeezesPast(s, a)) passNeighbours(w, a, offset);
  const reach = Math.min(LONGEST_STEP, length);
  offset.x *= reach;
  offset.y *= reach;
  if (habit.keepSeconds > 0) {
    const until = s.elapsed + habit.keepSeconds;
    a.localSteering = { px: p.x, py: p.y, dx: offset.x, dy: offset.y, until };
  }
  offset.x += a.x;
  offset.y += a.y;
  return offset;
}

/** Leads the actor's route to his waypoint round all obstacles, and answers where that begins. */
function goRound(w: ObstacleWorld, a: Actor, p: Point): Point {
  const way = wayRound(w, a, p);
  if (way.length === 0) return p;
  if (a.path[a.pathIndex] === p) {
    a.path = way.concat(a.path.slice(a.pathIndex + 1));
    a.pathIndex = 0;
  }
  return way[0];
}

/** Flyers meet nothing but each other, and only remember how long they have been held up. */
export function steerFlyer(s: BattleState, a: Actor, p: Point): Point {
  noteProgress(s, a, distance(a, p));
  return p;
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
