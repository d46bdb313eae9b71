import type { Actor, BattleState, Point } from '../../records/battleTypes';
import type { StaticCircle } from '../../records/collisionTypes';
import { buildings, HEIGHT } from '../battlefield/battlefieldLayout';
import { STANDING_MARGIN } from '../battlefield/buildingMargins';
import { props, type ThemeProp } from '../battlefield/themeProps';
import { distance } from '../distances';

const COLLISION_CELL = 64;
/** The cells stay apart on the battlefield, which is 71 columns wide. */
export const CELL_ROW = 256;
const CELLS = CELL_ROW * Math.ceil(HEIGHT / COLLISION_CELL);
/** The largest radius of an actor, and the smallest. */
const WIDEST_ACTOR = 24;
const SMALLEST_ACTOR = 5;
/** An obstacle is found from this much further away than it can be touched: who looks ahead doesn't look everywhere. */
const SIGHT = 24;

/** How clear of an obstacle one passes, and a little further away is where one stands. */
export const PASSING = 2;
const STANDING = 4;

/** Two obstacles between which the widest actors don't fit. */
interface Neck {
  first: StaticCircle;
  second: StaticCircle;
  width: number;
}

/** What stands on a battlefield. */
interface Obstacles {
  all: readonly StaticCircle[];
  necks: readonly Neck[];
  /** By cell, those that an actor in it can touch. */
  byCell: readonly (StaticCircle[] | undefined)[];
}

/** What one battle's actors can run into. */
export interface ObstacleWorld extends Obstacles {
  /** The actors, filed by the cell they stand in. */
  cells: Map<number, Actor[]>;
  /** The neighbours that were looked up last; one list for all look-ups. */
  near: Actor[];
  /** Neighbours that `move` looked at in this step. */
  pairs: number;
}

/** Battles forget their worlds now and then, and working out the obstacles takes a while. */
let lastBuilt: { key: string; obstacles: Obstacles } | undefined;

export function buildWorld(s: BattleState): ObstacleWorld {
  return { ...obstaclesOf(s), cells: new Map(), near: [], pairs: 0 };
}

/** They depend on the theme, the terrain and the sites alone. */
function obstaclesOf(s: BattleState): Obstacles {
  const key = [s.mapId, ...[...s.bases, ...s.research].map(({ x, y }) => `${x},${y}`)].join(';');
  if (lastBuilt?.key !== key) {
    const all = staticCircles(s);
    lastBuilt = { key, obstacles: { all, necks: necksOf(all), byCell: fileObstacles(all) } };
  }
  return lastBuilt.obstacles;
}

export function cellKey(x: number, y: number): number {
  return Math.floor(x / COLLISION_CELL) + Math.floor(y / COLLISION_CELL) * CELL_ROW;
}

/** The first obstacle that a circle of radius `r` at the point overlaps. */
export function staticHit(w: ObstacleWorld, x: number, y: number, r: number): StaticCircle | null {
  const near = w.byCell[cellKey(x, y)];
  if (!near) return null;
  for (const circle of near) if (overlaps(circle, x, y, r)) return circle;
  return null;
}

/** Moves a point on which something stands beside it, so that an actor of radius `r` can stand there. */
export function moveBeside(w: ObstacleWorld, p: Point, r: number): void {
  for (let pass = 0; pass < 4; pass++) {
    const circle = staticHit(w, p.x, p.y, r);
    if (!circle) return;
    const dx = p.x - circle.x;
    const dy = p.y - circle.y;
    const d = Math.hypot(dx, dy);
    const reach = circle.radius + r + STANDING;
    p.x = circle.x + (d > 0.001 ? dx / d : 1) * reach;
    p.y = circle.y + (d > 0.001 ? dy / d : 0) * reach;
  }
}

export function overlaps(circle: StaticCircle, x: number, y: number, r: number): boolean {
  const dx = x - circle.x;
  const dy = y - circle.y;
  const reach = r + circle.radius;
  return dx * dx + dy * dy < reach * reach;
}

function staticCircles(s: BattleState): StaticCircle[] {
  const circles: StaticCircle[] = [];
  for (const prop of props(s.mapId, [...s.bases, ...s.research])) {
    const radius = propRadius(prop);
    if (radius > 0) circles.push({ x: prop.x, y: prop.y, radius });
  }
  for (const { x, y, w, h } of buildings) {
    // Nobody walks round it where the ground beside its corners is closed.
    const corner = Math.hypot(w / 2 + STANDING_MARGIN, h / 2 + STANDING_MARGIN);
    circles.push({ x: x + w / 2, y: y + h / 2, radius: corner - SMALLEST_ACTOR });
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

function necksOf(circles: readonly StaticCircle[]): Neck[] {
  const necks: Neck[] = [];
  circles.forEach((first, i) => {
    for (const second of circles.slice(i + 1)) {
      const width = distance(first, second) - first.radius - second.radius;
      if (width < 2 * WIDEST_ACTOR + 1) necks.push({ first, second, width });
    }
  });
  return necks;
}

function fileObstacles(obstacles: readonly StaticCircle[]): Obstacles['byCell'] {
  const cells: (StaticCircle[] | undefined)[] = new Array(CELLS).fill(undefined);
  for (const obstacle of obstacles) {
    const { x, y, radius } = obstacle;
    const reach = radius + WIDEST_ACTOR + SIGHT;
    const last = cellKey(x + reach, Math.min(HEIGHT, y + reach));
    const first = cellKey(Math.max(0, x - reach), Math.max(0, y - reach));
    const columns = (last - first) % CELL_ROW;
    for (let row = first; row <= last; row += CELL_ROW) {
      for (let key = row; key <= row + columns; key++) {
        const list = cells[key];
        if (list) list.push(obstacle);
        else cells[key] = [obstacle];
      }
    }
  }
  return cells;
}
