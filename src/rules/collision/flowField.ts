import type { Point } from '../../records/battleTypes';
import { COLLISION_CELL, type FlowField, type ObstacleWorld } from './obstacleWorld';

/** A straight step costs 5 and a diagonal one 7, so that whole numbers keep the ratio of a true distance. */
const STRAIGHT = 5;
const DIAGONAL = 7;
const QUEUES = DIAGONAL + 1;

/**
 * The way to a goal from everywhere on the walk grid, or null when nobody can stand anywhere: the actor then
 * heads straight for its waypoint. Every goal gets its field at once, whatever the step has cost already: a
 * saved battle goes on without its fields, and must steer everybody as the battle did that still has them.
 * Each is built once and kept; all cells together come to 10 MB.
 */
export function field(w: ObstacleWorld, goal: Point): FlowField | null {
  const cell = goalCell(w, goal);
  let way = w.fields.get(cell);
  if (!way && cell >= 0) {
    way = spread(w, cell);
    w.fields.set(cell, way);
  }
  return way ?? null;
}

/** The cell of the goal, or the nearest one round it on which a vehicle can stand; −1 when there is none. */
function goalCell(w: ObstacleWorld, goal: Point): number {
  const gx = clampCell(goal.x, w.nx);
  const gy = clampCell(goal.y, w.ny);
  if (w.walk[gx + gy * w.nx]) return gx + gy * w.nx;
  for (let ring = 1; ring < w.nx; ring++) {
    const cell = nearestInRing(w, goal, gx, gy, ring);
    if (cell >= 0) return cell;
  }
  return -1;
}

export function clampCell(position: number, cells: number): number {
  return Math.max(0, Math.min(cells - 1, Math.floor(position / COLLISION_CELL)));
}

function nearestInRing(w: ObstacleWorld, goal: Point, gx: number, gy: number, ring: number): number {
  let best = -1;
  let bestDistance = Infinity;
  const bottom = Math.min(w.ny - 1, gy + ring);
  const right = Math.min(w.nx - 1, gx + ring);
  for (let y = Math.max(0, gy - ring); y <= bottom; y++) {
    // Between its top and bottom row the ring has only two cells a row.
    const step = Math.abs(y - gy) === ring ? 1 : 2 * ring;
    for (let x = gx - ring; x <= right; x += step) {
      if (x < 0 || !w.walk[x + y * w.nx]) continue;
      const distance = Math.hypot((x + 0.5) * COLLISION_CELL - goal.x, (y + 0.5) * COLLISION_CELL - goal.y);
      if (distance >= bestDistance) continue;
      best = x + y * w.nx;
      bestDistance = distance;
    }
  }
  return best;
}

/** Spreads from the goal, nearest cells first; steps are so short that eight queues in turn keep the order. */
function spread(w: ObstacleWorld, goal: number): FlowField {
  const { nx, ny, walk } = w;
  const distance: FlowField = new Int16Array(nx * ny).fill(-1);
  const queues: number[][] = Array.from({ length: QUEUES }, () => []);
  distance[goal] = 0;
  queues[0].push(goal);
  let waiting = 1;
  for (let reached = 0; waiting > 0; reached++) {
    const queue = queues[reached % QUEUES];
    for (const cell of queue) {
      waiting--;
      if (distance[cell] !== reached) continue;
      const x = cell % nx;
      const y = (cell - x) / nx;
      for (let dy = -1; dy <= 1; dy++) {
        if (y + dy < 0 || y + dy >= ny) continue;
        for (let dx = -1; dx <= 1; dx++) {
          if (x + dx < 0 || x + dx >= nx) continue;
          const next = cell + dx + dy * nx;
          if (!walk[next]) continue;
          const diagonal = dx !== 0 && dy !== 0;
          if (diagonal && !(walk[cell + dx] && walk[cell + dy * nx])) continue;
          const length = reached + (diagonal ? DIAGONAL : STRAIGHT);
          if (distance[next] >= 0 && distance[next] <= length) continue;
          distance[next] = length;
          queues[length % QUEUES].push(next);
          waiting++;
        }
      }
    }
    queue.length = 0;
  }
  return distance;
}
