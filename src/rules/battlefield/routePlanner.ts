/*
 * Plans a way by moving both ends to open cells, trying the straight leg, and otherwise searching
 * a grid with the avoided zones marked and smoothing what comes back. The navigator carries what
 * is remembered between calls: graphs by movement type and zones, and in each graph its routes by
 * start and end cell. Smoothing stays outside that memory because it depends on the exact starting
 * point, which the cells do not record.
 */
import type { Point } from '../../records/battleTypes';
import type { MovementType, RoutePlan, SearchGraph, TerrainNavigator } from '../../records/navigatorTypes';
import { CELL } from './battlefieldLayout';
import { GridGraph } from './gridSearch';
import { segmentPassable } from './passability';
import { cellsAround, centreOf, nearestOpenCell, type OpenCell, pathGrid } from './pathGrid';
import { smoothRoute } from './routeSmoothing';
import { contains, segmentClear, type Zone } from './zoneFootprints';

/** Routes keep this far from what they avoid. */
const AVOID_PAD = 45;
export const MOST_GRAPHS = 12;
export const MOST_ROUTES = 128;

export function navigator(): TerrainNavigator {
  return { graphs: new Map() };
}

/** A way over the ground that ends at the centre of the open cell nearest to the goal. */
export function plan(
  nav: TerrainNavigator,
  from: Point,
  to: Point,
  type: MovementType = 'vehicle',
  avoid: readonly Zone[] = [],
): RoutePlan {
  // The start cell must be in free line from the point, or the first leg could lead through a
  // wall. The goal only needs the nearest open cell.
  const start = nearestOpenCell(from, type, true);
  const end = start && nearestOpenCell(to, type, false);
  if (!end) return { points: [], end: { x: to.x, y: to.y }, reachable: false };

  const goal = { x: end.x, y: end.y };
  if (straightWayIsFree(from, start, end, type, avoid))
    return { points: [{ ...goal }], end: goal, reachable: true };

  const route = findRoute(graphFor(nav, type, avoid), start, end);
  // An empty route means failure only if the centres are more than one cell apart. Within one cell
  // or between side neighbours it is passed on to be smoothed.
  if (route.length === 0 && Math.hypot(start.x - end.x, start.y - end.y) > CELL) {
    return { points: [], end: goal, reachable: false };
  }
  return { points: smoothRoute(from, start, route, type, avoid), end: goal, reachable: true };
}

function straightWayIsFree(
  from: Point,
  start: OpenCell,
  end: OpenCell,
  type: MovementType,
  avoid: readonly Zone[],
): boolean {
  for (const zone of avoid) if (!segmentClear(from, end, zone, AVOID_PAD)) return false;
  const { regions } = pathGrid(type);
  return regions[start.gx][start.gy] === regions[end.gx][end.gy] && segmentPassable(from, end, type);
}

function findRoute(graph: SearchGraph, start: OpenCell, end: OpenCell): Point[] {
  graph.routeCache ??= new Map();
  const key = `${start.gx},${start.gy},${end.gx},${end.gy}`;
  const known = graph.routeCache.get(key);
  // An empty route counts as known, too, so a failed search is not repeated. The cached array
  // itself is handed out: changing it would change later plans.
  if (known) return known;
  const route = graph.search(start, end, centreOf);
  // A hit does not move a route to the end, so the one dropped here is the first searched, not the
  // least recently used.
  dropOldest(graph.routeCache, MOST_ROUTES);
  graph.routeCache.set(key, route);
  return route;
}

function graphFor(nav: TerrainNavigator, type: MovementType, avoid: readonly Zone[]): SearchGraph {
  const key = `${type}|${avoid.map(zoneKey).join(';')}`;
  let graph = nav.graphs.get(key);
  // Set again, a key moves to the end: the first graph of the map is always the least recently used.
  if (graph) nav.graphs.delete(key);
  else {
    dropOldest(nav.graphs, MOST_GRAPHS);
    graph = makeGraph(type, avoid);
  }
  nav.graphs.set(key, graph);
  return graph;
}

function zoneKey(zone: Zone): string {
  const outline = zone.radii ? (zone.id ?? '') : '';
  // Rounded centres let zones that differ by a fraction share a graph: 1200.2 and 1199.8 both give
  // 1200. A zone with `radii` also enters by its id, a plain circle by place and radius alone.
  return `${Math.round(zone.x)},${Math.round(zone.y)},${zone.radius},${outline}`;
}

function makeGraph(type: MovementType, avoid: readonly Zone[]): SearchGraph {
  const graph = new GridGraph(pathGrid(type).baseWeights);
  for (const zone of avoid) avoidZone(graph, zone);
  return graph;
}

function avoidZone(graph: SearchGraph, zone: Zone): void {
  // The square has to hold the zone at its widest: a circle of radius 150 reaches 195 units to
  // each side. `contains` then leaves out the corners.
  const reach = (zone.maxRadius ?? zone.radius) + AVOID_PAD;
  const { left, right, top, bottom } = cellsAround(zone, reach);
  for (let gx = left; gx <= right; gx++) {
    for (let gy = top; gy <= bottom; gy++) {
      if (contains(zone, centreOf(gx, gy), AVOID_PAD)) graph.avoid(gx, gy);
    }
  }
}

function dropOldest<T>(kept: Map<string, T>, most: number): void {
  // Called before an entry is added, so the map never grows past `most`. A Map lists its keys in
  // the order they were set, which makes the first the oldest.
  if (kept.size < most) return;
  for (const oldest of kept.keys()) {
    kept.delete(oldest);
    return;
  }
}
