import type { Point } from '../../records/battleTypes';
import type { MovementType, RoutePlan, TerrainNavigator } from '../../records/navigatorTypes';
import { HEIGHT, WIDTH } from '../battlefield/battlefieldLayout';
import { passable, segmentPassable } from '../battlefield/passability';
import { nearestOpenCell } from '../battlefield/pathGrid';
import { plan } from '../battlefield/routePlanner';
import { contains, segmentClear, type Zone } from '../battlefield/zoneFootprints';
import { distance } from '../distances';

export interface SafePlan extends RoutePlan {
  /** A hazard core lies on every way to the goal. */
  blocked?: boolean;
}

/** Routes and their corners keep this far from a core. */
const CORE_PAD = 4;
/** So many places around each core may serve as corners of a detour, this far outside it. */
const RING_PLACES = 16;
const RING_GAP = 18;
const EDGE_GAP = 35;
const GOAL = 1;

/** A route that never crosses a hazard core, as the marked zones of the avoid list are called. */
export function safePlan(
  nav: TerrainNavigator,
  from: Point,
  goal: Point,
  type: MovementType,
  avoid: readonly Zone[],
): SafePlan {
  const cores = avoid.filter((zone) => zone.halfRadiusRule === true);
  if (endsInside(goal, type, cores)) return blockedAt(from);
  const direct = plan(nav, from, goal, type, avoid);
  if (cores.length === 0 || routeIsClear(from, direct.points, cores)) return direct;
  if (insideAny(goal, cores)) return blockedAt(from);
  const corners = detour(from, goal, type, cores);
  return corners ? planLegs(nav, from, corners, type, avoid, cores) : blockedAt(from);
}

/** Every plan would end in a core, and half an army may ask for one at once. */
function endsInside(goal: Point, type: MovementType, cores: readonly Zone[]): boolean {
  if (!insideAny(goal, cores)) return false;
  const end = nearestOpenCell(goal, type, false);
  return end !== null && insideAny(end, cores);
}

function planLegs(
  nav: TerrainNavigator,
  from: Point,
  corners: readonly Point[],
  type: MovementType,
  avoid: readonly Zone[],
  cores: readonly Zone[],
): SafePlan {
  const points: Point[] = [];
  let start = from;
  for (const corner of corners) {
    const leg = plan(nav, start, corner, type, avoid);
    // Between corners the straight way is free of cores, but not of what else has to be avoided: a leg counts
    // only as it was planned. Close to a core its last cell may lie in it, and then the goal is out of reach.
    if (!leg.reachable || leg.points.length === 0 || !routeIsClear(start, leg.points, cores)) {
      return blockedAt(from);
    }
    points.push(...leg.points);
    start = corner;
  }
  return { points, end: { x: start.x, y: start.y }, reachable: true, blocked: false };
}

/** The corners of the shortest way round the cores, ending with the goal; null when there is none. */
function detour(from: Point, goal: Point, type: MovementType, cores: readonly Zone[]): Point[] | null {
  const places = [from, goal, ...cores.flatMap((core) => placesAround(core, type, cores))];
  const toGoal = places.map((place) => distance(place, goal));
  const costs = places.map(() => Number.POSITIVE_INFINITY);
  const before = places.map(() => 0);
  const taken = places.map(() => false);
  costs[0] = 0;
  for (let at = 0; at !== GOAL; at = mostPromising(costs, toGoal, taken)) {
    if (at < 0) return null;
    taken[at] = true;
    for (let next = 1; next < places.length; next++) {
      if (taken[next]) continue;
      const cost = costs[at] + distance(places[at], places[next]);
      // Testing a leg is dear: do it only where the way could become the shortest one.
      if (cost >= costs[next] || cost + toGoal[next] > costs[GOAL]) continue;
      if (!legIsFree(places[at], places[next], type, cores)) continue;
      costs[next] = cost;
      before[next] = at;
    }
  }
  const corners: Point[] = [];
  for (let at = GOAL; at !== 0; at = before[at]) corners.push(places[at]);
  return corners.reverse();
}

/** Far enough out that the straight side between two neighbours still passes outside the core. */
function placesAround(core: Zone, type: MovementType, cores: readonly Zone[]): Point[] {
  const reach = ((core.maxRadius ?? core.radius) + RING_GAP) / Math.cos(Math.PI / RING_PLACES);
  const places: Point[] = [];
  for (let i = 0; i < RING_PLACES; i++) {
    const angle = (i * 2 * Math.PI) / RING_PLACES;
    const place = { x: core.x + reach * Math.cos(angle), y: core.y + reach * Math.sin(angle) };
    if (isOpen(place, type) && !insideAny(place, cores)) places.push(place);
  }
  return places;
}

function isOpen({ x, y }: Point, type: MovementType): boolean {
  if (x < EDGE_GAP || x > WIDTH - EDGE_GAP || y < EDGE_GAP || y > HEIGHT - EDGE_GAP) return false;
  return type === 'ghost' || passable(x, y, type);
}

/** The open place with the shortest way over it at best, or −1 when none is left that can be reached. */
function mostPromising(
  costs: readonly number[],
  toGoal: readonly number[],
  taken: readonly boolean[],
): number {
  let best = -1;
  let least = Number.POSITIVE_INFINITY;
  for (let i = 0; i < costs.length; i++) {
    if (taken[i] || costs[i] + toGoal[i] >= least) continue;
    best = i;
    least = costs[i] + toGoal[i];
  }
  return best;
}

function legIsFree(a: Point, b: Point, type: MovementType, cores: readonly Zone[]): boolean {
  return legIsClear(a, b, cores) && (type === 'ghost' || segmentPassable(a, b, type));
}

function routeIsClear(from: Point, points: readonly Point[], cores: readonly Zone[]): boolean {
  let start = from;
  for (const point of points) {
    if (!legIsClear(start, point, cores)) return false;
    start = point;
  }
  return true;
}

function legIsClear(a: Point, b: Point, cores: readonly Zone[]): boolean {
  for (const core of cores) if (!segmentClear(a, b, core, CORE_PAD)) return false;
  return true;
}

function insideAny(point: Point, cores: readonly Zone[]): boolean {
  for (const core of cores) if (contains(core, point, CORE_PAD)) return true;
  return false;
}

function blockedAt(from: Point): SafePlan {
  return { points: [], end: { x: from.x, y: from.y }, reachable: false, blocked: true };
}
