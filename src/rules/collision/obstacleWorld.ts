import type { Actor, BattleState } from '../../records/battleTypes';
import type { StaticCircle } from '../../records/collisionTypes';
import { buildings, HEIGHT, WIDTH } from '../battlefield/battlefieldLayout';
import { passable } from '../battlefield/passability';
import { props, type ThemeProp } from '../battlefield/themeProps';

export const COLLISION_CELL = 64;
/** The largest radius of an actor. */
const WIDEST_ACTOR = 24;
const VEHICLE_RADIUS = 18;

/** For each cell of the walk grid its distance to the goal, or −1 where no way leads there. */
export type FlowField = Int16Array;

/** What one battle's actors can run into. */
export interface ObstacleWorld {
  solid: StaticCircle[];
  /** Under each cell, the circles that an actor anywhere in it can touch. */
  staticCells: Map<number, StaticCircle[]>;
  /** The actors, filed by the cell they stand in. */
  cells: Map<number, Actor[]>;
  /** The neighbours that were looked up last; one list for all look-ups. */
  near: Actor[];
  /** Flow fields by the index of their goal's cell. */
  fields: Map<number, FlowField>;
  /** Neighbours that `move` looked at in this step. */
  pairs: number;
  /** Size of the walk grid, and one byte for each of its cells, row by row: 1 where a vehicle can stand. */
  nx: number;
  ny: number;
  walk: Uint8Array;
}

/** Depends on the theme, the terrain and the sites alone: built again, it comes out the same. */
export function buildWorld(s: BattleState): ObstacleWorld {
  const solid = staticCircles(s);
  const nx = Math.ceil(WIDTH / COLLISION_CELL);
  const ny = Math.ceil(HEIGHT / COLLISION_CELL);
  const world: ObstacleWorld = {
    solid,
    staticCells: fileCircles(solid),
    cells: new Map(),
    near: [],
    fields: new Map(),
    pairs: 0,
    nx,
    ny,
    walk: new Uint8Array(nx * ny),
  };
  for (let row = 0; row < ny; row++) {
    for (let column = 0; column < nx; column++) {
      const x = (column + 0.5) * COLLISION_CELL;
      const y = (row + 0.5) * COLLISION_CELL;
      const free = passable(x, y, 'vehicle') && !staticHit(world, x, y, VEHICLE_RADIUS);
      world.walk[column + row * nx] = free ? 1 : 0;
    }
  }
  return world;
}

/** The cells stay apart on the battlefield, which is 71 columns wide. */
export function cellKey(x: number, y: number): number {
  return Math.floor(x / COLLISION_CELL) + Math.floor(y / COLLISION_CELL) * 256;
}

/** The first static circle that a circle of radius `r` at the point overlaps. */
export function staticHit(w: ObstacleWorld, x: number, y: number, r: number): StaticCircle | null {
  const near = w.staticCells.get(cellKey(x, y));
  if (!near) return null;
  for (let i = 0; i < near.length; i++) {
    const circle = near[i];
    const dx = x - circle.x;
    const dy = y - circle.y;
    const reach = r + circle.radius;
    if (dx * dx + dy * dy < reach * reach) return circle;
  }
  return null;
}

function staticCircles(s: BattleState): StaticCircle[] {
  const circles: StaticCircle[] = [];
  for (const prop of props(s.mapId, [...s.bases, ...s.research])) {
    const radius = propRadius(prop);
    if (radius > 0) circles.push({ x: prop.x, y: prop.y, radius });
  }
  for (const { x, y, w, h } of buildings) {
    circles.push({ x: x + w / 2, y: y + h / 2, radius: Math.hypot(w, h) / 2 });
  }
  for (const lab of s.research) circles.push({ x: lab.x, y: lab.y, radius: 43 });
  for (const base of s.bases) circles.push({ x: base.x, y: base.y, radius: 60 });
  return circles;
}

function propRadius(prop: ThemeProp): number {
  switch (prop.kind) {
    case 'reed':
    case 'flower':
    case 'dryplant':
      return 0;
    // Only the trunk of a tree is in the way.
    case 'palm':
    case 'pine':
    case 'maple':
    case 'mangrove':
    case 'cactus':
      return 9 * prop.scale;
    default:
      return 30 * prop.scale;
  }
}

function fileCircles(solid: readonly StaticCircle[]): Map<number, StaticCircle[]> {
  const cells = new Map<number, StaticCircle[]>();
  for (const circle of solid) {
    const reach = circle.radius + WIDEST_ACTOR;
    const right = Math.floor((circle.x + reach) / COLLISION_CELL);
    const bottom = Math.floor((circle.y + reach) / COLLISION_CELL);
    for (let cy = Math.floor((circle.y - reach) / COLLISION_CELL); cy <= bottom; cy++) {
      for (let cx = Math.floor((circle.x - reach) / COLLISION_CELL); cx <= right; cx++) {
        const key = cx + cy * 256;
        const list = cells.get(key);
        if (list) list.push(circle);
        else cells.set(key, [circle]);
      }
    }
  }
  return cells;
}
