import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { findNeighbours, radius } from './actorSeparation';
import { clampCell, field } from './flowField';
import { COLLISION_CELL, type FlowField, type ObstacleWorld, staticHit } from './obstacleWorld';

/** How a runtime saves work when it steers. */
export interface SteeringHabit {
  /** Keep each result for a moment of battle time. */
  keepsResult: boolean;
  /** Follow a flow field only when an obstacle lies ahead, not on every long way. */
  fieldAtObstaclesOnly: boolean;
}

const KEEP_SECONDS = 0.15;
/** Closer waypoints are headed for in a straight line. */
const LONG_WAY = 160;
/** Members whose waypoint lies this close to the formation's goal share one flow field. */
const SHARED_GOAL_RANGE = 500;
const LONGEST_STEP = 70;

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
  let toX = p.x - a.x;
  let toY = p.y - a.y;
  if (followsField(w, a, toX, toY, habit)) {
    const way = field(w, sharedGoal(s, a, p));
    const next = way ? nextCell(w, way, a) : -1;
    if (next >= 0) {
      const column = next % w.nx;
      toX = (column + 0.5) * COLLISION_CELL - a.x;
      toY = ((next - column) / w.nx + 0.5) * COLLISION_CELL - a.y;
    }
  }
  const length = Math.sqrt(toX * toX + toY * toY) || 1;
  const reach = Math.min(LONGEST_STEP, length);
  const offset = passNeighbours(w, a, toX / length, toY / length);
  offset.x *= reach;
  offset.y *= reach;
  if (habit.keepsResult) {
    a.localSteering = { px: p.x, py: p.y, dx: offset.x, dy: offset.y, until: s.elapsed + KEEP_SECONDS };
  }
  offset.x += a.x;
  offset.y += a.y;
  return offset;
}

function followsField(w: ObstacleWorld, a: Actor, toX: number, toY: number, habit: SteeringHabit): boolean {
  if (a.tacticalRoute || toX * toX + toY * toY <= LONG_WAY * LONG_WAY) return false;
  if (!habit.fieldAtObstaclesOnly) return true;
  return staticHit(w, a.x + toX * 0.12, a.y + toY * 0.12, radius(a)) !== null;
}

function sharedGoal(s: BattleState, a: Actor, p: Point): Point {
  const groups = a.team === 1 ? s.enemyGroups : s.formations;
  for (let i = 0; i < groups.length; i++) {
    if (groups[i].id !== a.formationId) continue;
    const { goal } = groups[i];
    if (!goal) return p;
    const dx = goal.x - p.x;
    const dy = goal.y - p.y;
    return dx * dx + dy * dy <= SHARED_GOAL_RANGE * SHARED_GOAL_RANGE ? goal : p;
  }
  return p;
}

/** The neighbouring cell nearest to the goal; −1 when the actor's own cell is nearest. */
function nextCell(w: ObstacleWorld, way: FlowField, a: Actor): number {
  const { nx, ny, walk } = w;
  const cx = clampCell(a.x, nx);
  const cy = clampCell(a.y, ny);
  const own = cx + cy * nx;
  let best = -1;
  let bestValue = way[own] < 0 ? Infinity : way[own];
  for (let dy = -1; dy <= 1; dy++) {
    if (cy + dy < 0 || cy + dy >= ny) continue;
    for (let dx = -1; dx <= 1; dx++) {
      if (cx + dx < 0 || cx + dx >= nx) continue;
      const cell = own + dx + dy * nx;
      const value = way[cell];
      if (value < 0 || value >= bestValue) continue;
      if (dx !== 0 && dy !== 0 && !(walk[own + dx] && walk[own + dy * nx])) continue;
      best = cell;
      bestValue = value;
    }
  }
  return best;
}

/**
 * The direction, bent away from close neighbours and to the right of those ahead. Everybody passes on the same
 * side, so two actors who meet head on get by.
 */
function passNeighbours(w: ObstacleWorld, a: Actor, dx: number, dy: number): Point {
  const own = radius(a);
  const near = findNeighbours(w, a, a.x, a.y);
  let bendX = 0;
  let bendY = 0;
  for (let i = 0; i < near.length; i++) {
    const other = near[i];
    const r = own + radius(other) + 14;
    const fromX = a.x - other.x;
    const fromY = a.y - other.y;
    const d2 = fromX * fromX + fromY * fromY;
    if (d2 > 0.01 && d2 < r * r) {
      const d = Math.sqrt(d2);
      const weight = (r - d) / r / d;
      bendX += fromX * weight;
      bendY += fromY * weight;
    }
    const ahead = -(fromX * dx + fromY * dy);
    if (ahead > 0 && ahead < r + 36 && Math.abs(fromX * dy - fromY * dx) < r * 0.8) {
      const weight = 0.65 * (1 - ahead / (r + 36));
      bendX -= dy * weight;
      bendY += dx * weight;
    }
  }
  return { x: dx + 0.8 * bendX, y: dy + 0.8 * bendY };
}
