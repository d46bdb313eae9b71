import type { Actor, Point } from '../../records/battleTypes';
import type { StaticCircle } from '../../records/collisionTypes';
import { isWellInside } from '../battlefield/battlefieldOutline';
import { radius } from './actorSeparation';
import { cellKey, type Obstacle, type ObstacleWorld, overlaps, PASSING } from './obstacleWorld';

/** From the direction an actor would take, to the left and to the right. */
interface Arc {
  left: number;
  right: number;
  /** How far away the obstacles are that end it. */
  leftReach: number;
  rightReach: number;
}

const VEHICLE_RADIUS = 18;
const FULL_TURN = 2 * Math.PI;
/** Nobody passes an obstacle nearer to the edge of the battlefield. */
const EDGE = 12;
/** Distance between the places at which an actor looks for obstacles. */
const SAMPLE_STEP = 32;

/** Turns the direction past what stands in the way: on the nearer side, and then on the same one until he is round. */
export function passObstacle(w: ObstacleWorld, a: Actor, way: Point, p: Point, reach: number): void {
  const r = radius(a) + PASSING;
  const obstacle = leaveObstacles(w, a, way) ? null : firstInWay(w, a, way, r, reach);
  if (!obstacle) return;
  const arc = blockedArc(a, way, r, blockFor(a, obstacle));
  const last = a.localSteering;
  const isUnderway = last?.px === p.x && last.py === p.y;
  const before = isUnderway ? turnTo(way, last.dx, last.dy) : 0;
  const left = turned(way, arc.left);
  const right = turned(way, arc.right);
  const leftStays = staysInside(a, left, arc.leftReach);
  const isNearer = Math.cos(arc.left - before) > Math.cos(arc.right - before);
  const isLeft = leftStays === staysInside(a, right, arc.rightReach) ? isNearer : leftStays;
  way.x = isLeft ? left.x : right.x;
  way.y = isLeft ? left.y : right.y;
}

function turned({ x, y }: Point, turn: number): Point {
  const cos = Math.cos(turn);
  const sin = Math.sin(turn);
  return { x: x * cos - y * sin, y: x * sin + y * cos };
}

function staysInside(a: Actor, way: Point, reach: number): boolean {
  return isWellInside(a.x + way.x * reach, a.y + way.y * reach, EDGE);
}

/** Soldiers find a way between any two obstacles. */
function blockFor(a: Actor, obstacle: Obstacle): readonly StaticCircle[] {
  const r = radius(a);
  if (r < VEHICLE_RADIUS) return [obstacle];
  return r > VEHICLE_RADIUS ? obstacle.wideBlock : obstacle.block;
}

/**
 * How far the actor has to turn to the left and to the right until the block leaves him a way. Whoever stands in a bay
 * of it sees it on more than half of the horizon.
 */
function blockedArc(a: Actor, way: Point, r: number, block: readonly StaticCircle[]): Arc {
  const arc = { left: 0, right: 0, leftReach: 0, rightReach: 0 };
  let width = -1;
  while (arc.right - arc.left > width) {
    width = arc.right - arc.left;
    for (const circle of block) widen(arc, a, way, r, circle);
  }
  return arc;
}

/** Adds what a circle hides, if that touches what is hidden already. */
function widen(arc: Arc, a: Actor, way: Point, r: number, circle: StaticCircle): void {
  const dx = circle.x - a.x;
  const dy = circle.y - a.y;
  const distance = Math.sqrt(dx * dx + dy * dy);
  const half = Math.asin(Math.min(1, (circle.radius + r) / distance));
  const middle = (arc.left + arc.right) / 2;
  const turn = turnTo(way, dx, dy) - middle;
  const bearing = middle + turn - FULL_TURN * Math.round(turn / FULL_TURN);
  if (bearing - half > arc.right || bearing + half < arc.left) return;
  if (bearing - half < arc.left) {
    arc.left = bearing - half;
    arc.leftReach = distance;
  }
  if (bearing + half > arc.right) {
    arc.right = bearing + half;
    arc.rightReach = distance;
  }
}

function turnTo(way: Point, dx: number, dy: number): number {
  return Math.atan2(way.x * dy - way.y * dx, way.x * dx + way.y * dy);
}

/** Whoever stands in an obstacle takes the shortest way out; between two, the way out of both. */
function leaveObstacles(w: ObstacleWorld, a: Actor, way: Point): boolean {
  const near = w.obstacles[cellKey(a.x, a.y)];
  if (!near) return false;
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
  if (length < 0.001) return false;
  way.x = x / length;
  way.y = y / length;
  return true;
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

/** How far away the actor would run into an obstacle. */
function entryOf(obstacle: Obstacle, a: Actor, way: Point, r: number): number {
  const dx = obstacle.x - a.x;
  const dy = obstacle.y - a.y;
  const along = dx * way.x + dy * way.y;
  if (along <= 0) return Number.POSITIVE_INFINITY;
  const aside = dx * way.y - dy * way.x;
  const room = (obstacle.radius + r) ** 2 - aside * aside;
  return room > 0 ? along - Math.sqrt(room) : Number.POSITIVE_INFINITY;
}
