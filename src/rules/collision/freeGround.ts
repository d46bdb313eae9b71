import type { Actor, Point } from '../../records/battleTypes';
import type { MovementType, SearchGraph } from '../../records/navigatorTypes';
import { CELL } from '../battlefield/battlefieldLayout';
import { constrain } from '../battlefield/battlefieldOutline';
import { GridGraph } from '../battlefield/gridSearch';
import { segmentPassable } from '../battlefield/passability';
import { cellsAround, centreOf, connectedRegions, type OpenCell, pathGrid } from '../battlefield/pathGrid';
import { cornersOf } from '../battlefield/routeSmoothing';
import { distance } from '../distances';
import { radius } from './actorSeparation';
import { type ObstacleWorld, PASSING } from './obstacleWorld';

/** The ground on which actors of one size get everywhere, round all that stands on the battlefield. */
interface FreeGround {
  /** How near actors come to an obstacle, from their middle. */
  clearance: number;
  type: MovementType;
  /** What the cells of the path grid cost; 0 where nobody gets. */
  baseWeights: readonly Float64Array[];
  graph: SearchGraph;
}

/** One ground for everybody on foot, one for vehicles, one for the widest of them. */
const SIZES = [9, 18, 24];

/** From further away nobody looks for an open cell round the one or two obstacles that he stands between. */
const ACCESS = 5 * CELL;
const FAR = 23 * CELL;

const grounds = new WeakMap<ObstacleWorld['all'], Map<number, FreeGround>>();

/**
 * The corners of a way to the point that leads clear of all obstacles, or to where one comes nearest to it; none when
 * there is no such way.
 */
export function wayRound(w: ObstacleWorld, a: Actor, p: Point): Point[] {
  const ground = groundFor(w, a);
  const start = accessTo(w, ground, a);
  const end = accessTo(w, ground, p);
  if (!start || !end) return [];
  const corners = cornersOf(centreOf(start.gx, start.gy), ground.graph.search(start, end, centreOf));
  if (isFree(w, ground, end, p)) corners.push(p);
  return pullTaut(w, ground, a, corners);
}

/** The place itself, or the nearest one that the actor can get to round the obstacles. */
export function withinReach(w: ObstacleWorld, a: Actor, place: Point): Point {
  const ground = groundFor(w, a);
  const gx = Math.floor(place.x / CELL);
  const gy = Math.floor(place.y / CELL);
  if (ground.baseWeights[gx]?.[gy] > 0) return place;
  const access = accessTo(w, ground, place);
  return !access || isFree(w, ground, access, place) ? place : { x: access.x, y: access.y };
}

/**
 * Whether the actor may head for the next corner of his route before he has reached this one. From a corner that leads
 * round something the way on is free; from all others it doesn't matter where one leaves.
 */
export function cutsCorner(w: ObstacleWorld, a: Actor, corner: Point, next: Point): boolean {
  const ground = groundFor(w, a);
  return isFree(w, ground, a, next) || !isFree(w, ground, corner, next);
}

/** Where one sets out from a point, and comes to it: the nearest cell with a free line, or else the nearest. */
function accessTo(w: ObstacleWorld, ground: FreeGround, p: Point): OpenCell | null {
  return nearestCell(ground, p, ACCESS, w) ?? nearestCell(ground, p, FAR, null);
}

/** With a world the cell must be free to go to. */
function nearestCell(ground: FreeGround, p: Point, reach: number, w: ObstacleWorld | null): OpenCell | null {
  const { baseWeights } = ground;
  let nearest: OpenCell | null = null;
  const { left, right, top, bottom } = cellsAround(p, reach);
  for (let gx = left; gx <= right; gx++) {
    for (let gy = top; gy <= bottom; gy++) {
      if (baseWeights[gx][gy] === 0) continue;
      const centre = centreOf(gx, gy);
      const d = distance(centre, p);
      if (d >= (nearest?.d ?? reach) || (w && !isFree(w, ground, p, centre))) continue;
      nearest = { ...centre, gx, gy, d };
    }
  }
  return nearest;
}

function groundFor(w: ObstacleWorld, a: Actor): FreeGround {
  let known = grounds.get(w.all);
  if (!known) {
    known = new Map();
    grounds.set(w.all, known);
  }
  const r = radius(a);
  const size = SIZES.find((wide) => wide >= r) ?? r;
  let ground = known.get(size);
  if (!ground) {
    ground = makeGround(w, size);
    known.set(size, ground);
  }
  return ground;
}

function makeGround(w: ObstacleWorld, size: number): FreeGround {
  const type = size === SIZES[0] ? 'infantry' : 'vehicle';
  const clearance = size + PASSING;
  const baseWeights = pathGrid(type).baseWeights.map((column, gx) =>
    column.map((weight, gy) => (isWithinReach(centreOf(gx, gy)) ? weight : 0)),
  );
  for (const circle of w.all) {
    // Halfway between two open cells one is nearer to it than at their centres.
    closeCells(baseWeights, circle, Math.hypot(circle.radius + clearance, CELL / 2));
  }
  closePockets(baseWeights);
  return { clearance, type, baseWeights, graph: new GridGraph(baseWeights) };
}

/** Whoever moves keeps a little off the edge of the field: he would head for a point beyond that for ever. */
function isWithinReach(centre: Point): boolean {
  const { x, y } = constrain(centre);
  return x === centre.x && y === centre.y;
}

function closeCells(weights: readonly Float64Array[], middle: Point, reach: number): void {
  const { left, right, top, bottom } = cellsAround(middle, reach);
  for (let gx = left; gx <= right; gx++) {
    for (let gy = top; gy <= bottom; gy++) {
      if (distance(centreOf(gx, gy), middle) < reach) weights[gx][gy] = 0;
    }
  }
}

/** Nobody gets from one part of the ground to another: only the largest counts. */
function closePockets(weights: readonly Float64Array[]): void {
  const regions = connectedRegions(weights);
  const sizes: number[] = [];
  for (const column of regions) {
    for (const region of column) if (region > 0) sizes[region] = (sizes[region] ?? 0) + 1;
  }
  const largest = sizes.indexOf(Math.max(...sizes.filter(Boolean)));
  regions.forEach((column, gx) => {
    column.forEach((region, gy) => {
      if (region !== largest) weights[gx][gy] = 0;
    });
  });
}

/** Leaves out the corners that one can cut. */
function pullTaut(w: ObstacleWorld, ground: FreeGround, from: Point, corners: readonly Point[]): Point[] {
  const way: Point[] = [];
  let start = from;
  for (let i = 0; i < corners.length; i++) {
    let furthest = corners.length - 1;
    while (furthest > i && !isFree(w, ground, start, corners[furthest])) furthest--;
    i = furthest;
    start = corners[i];
    way.push(start);
  }
  return way;
}

/** Whoever stands beside an obstacle may leave it or pass along, but not come nearer. */
function isFree(w: ObstacleWorld, { clearance, type }: FreeGround, from: Point, to: Point): boolean {
  const dx = to.x - from.x;
  const dy = to.y - from.y;
  const squared = dx * dx + dy * dy || 1;
  for (const { x, y, radius } of w.all) {
    const along = Math.min(1, Math.max(0, ((x - from.x) * dx + (y - from.y) * dy) / squared));
    const nearest = Math.hypot(from.x + dx * along - x, from.y + dy * along - y);
    if (nearest >= radius + clearance) continue;
    if (nearest < Math.min(Math.hypot(from.x - x, from.y - y), Math.hypot(to.x - x, to.y - y)) - 0.1)
      return false;
  }
  return segmentPassable(from, to, type);
}
