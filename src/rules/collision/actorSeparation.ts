import type { Actor, Point } from '../../records/battleTypes';
import { constrain } from '../battlefield/battlefieldOutline';
import { passable } from '../battlefield/passability';
import { CELL_ROW, cellKey, type ObstacleWorld, overlaps } from './obstacleWorld';

export function radius(a: Actor): number {
  if (a.modernRole === 'shield') return 24;
  if (a.type === 'vehicle' || a.type === 'artillery' || a.type === 'rocket') return 18;
  return a.modernRole ? 9 : 5;
}

/** Files the actors anew under the cells that they stand in. */
export function fileActors(w: ObstacleWorld, actors: readonly Actor[]): void {
  w.pairs = 0;
  for (const list of w.cells.values()) list.length = 0;
  for (const a of actors) {
    if (a.alive && !a.airborne && a.type !== 'aircraft') fileActor(w, a, cellKey(a.x, a.y));
  }
  for (const [key, list] of w.cells) if (list.length === 0) w.cells.delete(key);
}

/** Keeps the cells current while an actor moves between two filings. */
export function refileActor(w: ObstacleWorld, a: Actor, p: Point): void {
  const old = a.hashCell === undefined ? undefined : w.cells.get(a.hashCell);
  const at = old ? old.indexOf(a) : -1;
  if (at >= 0) old?.splice(at, 1);
  a.x = p.x;
  a.y = p.y;
  fileActor(w, a, cellKey(p.x, p.y));
}

function fileActor(w: ObstacleWorld, a: Actor, key: number): void {
  a.hashCell = key;
  const list = w.cells.get(key);
  if (list) list.push(a);
  else w.cells.set(key, [a]);
}

/**
 * Collects in `w.near` the actors that the actor could meet at the point. Flying actors meet only each other.
 */
export function findNeighbours(w: ObstacleWorld, a: Actor, x: number, y: number): Actor[] {
  const { near, cells } = w;
  near.length = 0;
  const center = cellKey(x, y);
  const flying = Boolean(a.flying);
  for (let row = center - CELL_ROW; row <= center + CELL_ROW; row += CELL_ROW) {
    for (let key = row - 1; key <= row + 1; key++) {
      const list = cells.get(key);
      if (!list) continue;
      for (let i = 0; i < list.length; i++) {
        const other = list[i];
        if (other !== a && Boolean(other.flying) === flying) near.push(other);
      }
    }
  }
  return near;
}

/**
 * The proposed point, kept clear of obstacles and, unless he squeezes past them, of the neighbours; the actor's own
 * position when there is no such point.
 */
export function separate(w: ObstacleWorld, a: Actor, proposed: Point, squeezes: boolean): Point {
  const alone = a.flying ? proposed : besideObstacles(w, a, proposed);
  if (squeezes) return alone ?? { x: a.x, y: a.y };
  const apart = besideNeighbours(w, a, alone ?? proposed);
  if (apart === alone) return apart;
  const point = constrain(apart);
  return (a.flying ? point : besideObstacles(w, a, point)) ?? alone ?? { x: a.x, y: a.y };
}

/** The point pushed out of what stands on the ground; null where the actor can't stand. */
function besideObstacles(w: ObstacleWorld, a: Actor, p: Point): Point | null {
  const near = w.byCell[cellKey(p.x, p.y)];
  let point = p;
  if (near) {
    const r = radius(a);
    for (const circle of near) {
      if (!overlaps(circle, point.x, point.y, r)) continue;
      const dx = point.x - circle.x;
      const dy = point.y - circle.y;
      const d = Math.hypot(dx, dy);
      // Whoever stands in it, as all do who are born in a barracks, walks out and never deeper in.
      const reach = Math.min(circle.radius + r + 0.1, Math.hypot(a.x - circle.x, a.y - circle.y));
      if (d >= reach) continue;
      point = {
        x: circle.x + (d > 0.001 ? dx / d : 1) * reach,
        y: circle.y + (d > 0.001 ? dy / d : 0) * reach,
      };
    }
  }
  const type = a.type === 'infantry' ? 'infantry' : 'vehicle';
  return passable(point.x, point.y, type) || !passable(a.x, a.y, type) ? point : null;
}

/** The point pushed away from the neighbours; those whom the actor overlaps already only keep him from going deeper. */
function besideNeighbours(w: ObstacleWorld, a: Actor, p: Point): Point {
  const r = radius(a);
  let { x, y } = p;
  for (let pass = 0; pass < 2; pass++) {
    const near = findNeighbours(w, a, x, y);
    w.pairs += near.length;
    let pushed = false;
    for (const other of near) {
      const room = r + radius(other) + 0.2;
      const dx = x - other.x;
      const dy = y - other.y;
      const d2 = dx * dx + dy * dy;
      if (d2 >= room * room) continue;
      if (d2 < 0.000001) {
        pushed = true;
        x = other.x + (a.id < other.id ? -room : room);
        continue;
      }
      const reach = Math.min(room, Math.hypot(a.x - other.x, a.y - other.y));
      if (d2 >= reach * reach) continue;
      pushed = true;
      const share = reach / Math.sqrt(d2);
      x = other.x + dx * share;
      y = other.y + dy * share;
    }
    // Where nobody was in the way, a second look finds the same.
    if (!pushed) break;
  }
  return x === p.x && y === p.y ? p : { x, y };
}
