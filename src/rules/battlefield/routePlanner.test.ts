/*
 * Checks the path grid, the routes that `plan` finds and how much a navigator remembers. Most
 * routes are judged by the rules they must keep, not by their exact points, so another equally
 * valid route would pass as well. The last test counts searches to tell a remembered route from a
 * new one.
 */
import { describe, expect, test, vi } from 'vitest';
import type { Point } from '../../records/battleTypes';
import type { MovementType } from '../../records/navigatorTypes';
import { GridGraph } from './gridSearch';
import { segmentPassable } from './passability';
import { nearest, pathGrid } from './pathGrid';
import { navigator, plan } from './routePlanner';
import { footprint, segmentClear, type Zone } from './zoneFootprints';

const west = { x: 700, y: 900 };
const east = { x: 1700, y: 900 };
const circle: Zone = { x: 1200, y: 900, radius: 150 };

describe('the path grid', () => {
  test('is one connected region with the walls of the edge and the buildings', () => {
    for (const type of ['vehicle', 'infantry'] as const) {
      const { baseWeights, regions } = pathGrid(type);
      // The count is the same for both types because neither slope limit closes a cell; only the
      // outline and the buildings do.
      expect(baseWeights.flatMap((column) => [...column]).filter((weight) => weight === 0)).toHaveLength(
        4379,
      );
      expect(Math.max(...regions.flatMap((column) => [...column]))).toBe(1);
    }
  });

  test('answers the centre of the nearest open cell', () => {
    // With cells of 24 units, 2000 falls into column 83, whose centre is 83.5 * 24 = 2004, and
    // 1200 into row 50 with its centre at 1212.
    expect(nearest({ x: 2000, y: 1200 })).toMatchObject({ x: 2004, y: 1212, gx: 83, gy: 50 });
    const building = { x: 1102, y: 701 };
    expect(nearest(building).d).toBeGreaterThan(24);
    expect(() => nearest({ x: Number.NaN, y: 900 })).toThrow('No passable terrain near target');
  });
});

describe('a plan', () => {
  test('is the one straight leg to the goal’s cell where nothing is in the way', () => {
    // The goal's x of 1700 falls into column 70, whose centre is 70.5 * 24 = 1692; its y of 900 is
    // a centre already.
    const end = { x: 1692, y: 900 };
    expect(plan(navigator(), west, east)).toEqual({ points: [end], end, reachable: true });
  });

  test.each<[string, Point, Point, MovementType, Zone[]]>([
    ['round a building', { x: 1000, y: 700 }, { x: 1200, y: 700 }, 'vehicle', []],
    ['round a danger zone', west, east, 'infantry', [footprint({ ...circle, id: 'guns' })]],
    ['round a danger zone as a ghost', west, east, 'ghost', [footprint({ ...circle, id: 'guns' })]],
    ['round a circle', west, east, 'vehicle', [circle]],
  ])('leads %s', (_, from, to, type, avoid) => {
    const route = plan(navigator(), from, to, type, avoid);
    expect(route.reachable).toBe(true);
    expect(route.points.length).toBeGreaterThan(1);
    expect(route.points.at(-1)).toEqual(route.end);
    let last = from;
    for (const point of route.points) {
      expect(segmentPassable(last, point, type)).toBe(true);
      // The planner applies its pad of 45 to cell centres, and a leg between two centres may pass
      // closer, so only 30 is asked for here.
      for (const zone of avoid) expect(segmentClear(last, point, zone, 30)).toBe(true);
      last = point;
    }
  });

  test('leaves a circle that it starts in', () => {
    // The start lies 50 units from the centre of a circle of radius 150, among cells that are
    // avoided themselves.
    const route = plan(navigator(), { x: 1200, y: 850 }, { x: 1200, y: 1300 }, 'vehicle', [circle]);
    expect(route.reachable).toBe(true);
    for (const point of route.points) {
      expect(Math.hypot(point.x - circle.x, point.y - circle.y)).toBeGreaterThan(30);
    }
  });

  test.each([
    { x: Number.NaN, y: 900 },
    { x: 900, y: Number.POSITIVE_INFINITY },
  ])('has no way to the goal %o', (goal) => {
    expect(plan(navigator(), west, goal)).toEqual({ points: [], end: goal, reachable: false });
  });

  test('remembers its last 128 routes and 12 lists of zones', () => {
    // The spy counts the calls and still runs the real search.
    const search = vi.spyOn(GridGraph.prototype, 'search');
    const nav = navigator();
    // Twelve starts and eleven goals, each a cell apart, give 129 different pairs of cells, one
    // more than is kept. The circle lies across every straight way, which would otherwise need no
    // search.
    const from = (i: number) => ({ x: 700, y: 700 + 24 * (i % 12) });
    const to = (i: number) => ({ x: 1700 + 24 * Math.floor(i / 12), y: 900 });
    for (let i = 0; i < 129; i++) plan(nav, from(i), to(i), 'vehicle', [circle]);
    expect(search).toHaveBeenCalledTimes(129);
    plan(nav, from(1), to(1), 'vehicle', [circle]);
    expect(search).toHaveBeenCalledTimes(129);
    // Route 0 was dropped to make room for route 128, so it has to be searched again.
    plan(nav, from(0), to(0), 'vehicle', [circle]);
    expect(search).toHaveBeenCalledTimes(130);

    // Every plan so far had the same type and zones, so this is the only key.
    const [first] = nav.graphs.keys();
    const second = { ...circle, radius: 101 };
    for (let i = 1; i < 12; i++) plan(nav, west, east, 'vehicle', [{ ...circle, radius: 100 + i }]);
    // Eleven more radii, 101 to 111, have filled the map. Using the first graph again moves it to
    // the end, so the next new list pushes out radius 101 instead.
    plan(nav, west, east, 'vehicle', [circle]);
    plan(nav, west, east, 'vehicle', [{ ...circle, radius: 99 }]);
    expect(nav.graphs.size).toBe(12);
    expect(nav.graphs.has(first)).toBe(true);
    expect([...nav.graphs.keys()].some((key) => key.includes(`,${second.radius},`))).toBe(false);
    search.mockRestore();
  });
});
