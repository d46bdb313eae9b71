/*
 * Turns a navigator's search graphs into plain records and builds graphs from such records again.
 * Captured weights lie in one flat array, column after column, so the cell gx, gy stands at gx *
 * height + gy, and restoring cuts the same array back into columns. The restoring step checks
 * nothing itself, so checkGraphs has to accept the records first. Route maps are passed on by
 * reference in both directions and are not copied here.
 */
import type { Point } from '../../records/battleTypes';
import type { SearchGraph, TerrainNavigator } from '../../records/navigatorTypes';
import { MOST_GRAPHS, MOST_ROUTES } from '../../rules/battlefield/routePlanner';
import { isWhole } from '../../rules/outsideRecord';
import { type CapturedGraph, failure, hasShape, type RestoreOptions } from './transferFormat';
import { isAmount, isFilledWith, isPlace } from './validateState';

/**
 * Bounds both sides alike, so one graph has at most 256 * 256 = 65,536 weights.
 */
const LONGEST_SIDE = 256;
/**
 * Counts UTF-16 units, and a key of exactly this length still passes.
 */
const LONGEST_KEY = 65_536;

export function captureGraphs(nav: TerrainNavigator | undefined): CapturedGraph[] {
  // An undefined navigator fails this test too, so the next line can rely on a Map. The records
  // keep the insertion order of that Map.
  if (!(nav?.graphs instanceof Map)) throw failure('navigator');
  return Array.from(nav.graphs, ([key, graph]) => captureGraph(key, graph));
}

function captureGraph(key: string, { grid, routeCache: routes }: SearchGraph): CapturedGraph {
  // Refuses a grid without columns and one whose first column is empty. The next line reads the
  // height from that first column.
  if (!Array.isArray(grid) || !grid[0]?.length) throw failure('navigation graph');
  const [{ length: height }] = grid;
  // A record holds a single height, so columns of unequal length could not be cut apart again.
  if (grid.some((column) => column.length !== height)) throw failure('ragged navigation graph');
  // With 2 columns of 3 cells, the weight at gx 1, gy 1 lands at index 1 * 3 + 1 = 4.
  const weights = grid.flatMap((column) => column.map(({ weight }) => weight));
  return { key, width: grid.length, height, weights, routes };
}

export function checkGraphs(graphs: unknown): asserts graphs is CapturedGraph[] {
  if (!Array.isArray(graphs) || graphs.length > MOST_GRAPHS) throw failure('navigation graphs');
  // Collects the keys accepted so far, because two graphs with one key would overwrite each other
  // in the restored Map.
  const keys = new Set<unknown>();
  for (const graph of graphs) {
    checkGraph(graph, keys);
    // The key goes in only after the check; added before it, each graph would count as a duplicate
    // of itself.
    keys.add(graph.key);
  }
}

function checkGraph(graph: unknown, keys: ReadonlySet<unknown>): void {
  if (!hasShape(graph, ['key', 'width', 'height', 'weights', 'routes'])) throw failure('record shape');
  const { key, width, height, weights, routes } = graph;
  const isNew = typeof key === 'string' && key.length <= LONGEST_KEY && !keys.has(key);
  const hasSides = isWhole(width, 1, LONGEST_SIDE) && isWhole(height, 1, LONGEST_SIDE);
  // Multiplies only sides that have passed. With bad sides the size is 0, which empty weights
  // could match, but hasSides still refuses the graph below.
  const size = hasSides ? width * height : 0;
  const isFilled = Array.isArray(weights) && weights.length === size && isFilledWith(weights, isAmount);
  const mayHaveRoutes = routes === undefined || routes instanceof Map;
  if (!isNew || !hasSides || !isFilled || !mayHaveRoutes) throw failure('navigation graph shape');
  if (!routes) return;
  if (routes.size > MOST_ROUTES) throw failure('route cache limit');
  for (const [ends, route] of routes) {
    // A route key is four whole numbers with commas between them: "0,0,0,1" passes, "1,2" does
    // not.
    const isRoute = typeof ends === 'string' && /^\d+,\d+,\d+,\d+$/.test(ends) && Array.isArray(route);
    // A route may have no more points than the graph has cells, so a graph of 1 by 2 allows at
    // most two.
    if (!isRoute || route.length > size || !isFilledWith(route, isPlace)) throw failure('route cache');
  }
}

export function restoreGraphs(
  graphs: readonly CapturedGraph[],
  Graph: RestoreOptions['Graph'],
): TerrainNavigator {
  const restored = new Map<string, SearchGraph>();
  for (const { key, width, height, weights, routes } of graphs) {
    // With width 2 and height 3, column 0 takes the weights 0 to 2 and column 1 takes 3 to 5, the
    // reverse of the flattening in captureGraph.
    const columns = Array.from({ length: width }, (_, gx) => weights.slice(gx * height, (gx + 1) * height));
    const graph = new Graph(columns, { diagonal: false });
    // The cast rests on checkGraphs having looked at each key and route. Without captured routes
    // the graph keeps whatever its constructor set up.
    if (routes) graph.routeCache = routes as Map<string, Point[]>;
    restored.set(key, graph);
  }
  return { graphs: restored };
}
