import type { Actor, Point } from '../../records/battleTypes';
import { constrain } from '../battlefield/battlefieldOutline';
import { passable } from '../battlefield/passability';
import { cellKey, type ObstacleWorld, staticHit } from './obstacleWorld';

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
  for (let row = center - 256; row <= center + 256; row += 256) {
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

/** The proposed point, pushed out of obstacles and neighbours; the actor's own position when that fails. */
export function separate(w: ObstacleWorld, a: Actor, proposed: Point): Point {
  const r = radius(a);
  const grounded = !a.flying;
  let { x, y } = proposed;
  if (grounded) {
    for (let pass = 0; pass < 2; pass++) {
      const circle = staticHit(w, x, y, r);
      if (!circle) break;
      const dx = x - circle.x;
      const dy = y - circle.y;
      const d = Math.hypot(dx, dy);
      const reach = circle.radius + r + 0.1;
      x = circle.x + (d > 0.001 ? dx / d : 1) * reach;
      y = circle.y + (d > 0.001 ? dy / d : 0) * reach;
    }
    if (!passable(x, y, a.type === 'infantry' ? 'infantry' : 'vehicle')) return { x: a.x, y: a.y };
  }
  for (let pass = 0; pass < 2; pass++) {
    const near = findNeighbours(w, a, x, y);
    w.pairs += near.length;
    let pushed = false;
    for (let i = 0; i < near.length; i++) {
      const other = near[i];
      const reach = r + radius(other) + 0.2;
      const dx = x - other.x;
      const dy = y - other.y;
      const d2 = dx * dx + dy * dy;
      if (d2 >= reach * reach) continue;
      pushed = true;
      if (d2 < 0.000001) {
        x = other.x + (a.id < other.id ? -reach : reach);
      } else {
        const d = Math.sqrt(d2);
        x = other.x + (dx / d) * reach;
        y = other.y + (dy / d) * reach;
      }
    }
    // Where nobody was in the way, a second look finds the same.
    if (!pushed) break;
  }
  const point = constrain(x === proposed.x && y === proposed.y ? proposed : { x, y });
  return grounded && staticHit(w, point.x, point.y, r) ? { x: a.x, y: a.y } : point;
}
