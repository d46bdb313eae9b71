/*
 * Compares the routes of `GridGraph` with a slow but simple reference on small seeded grids. Each
 * ground builder yields weights by column, `leastCost` finds the cheapest total by plain
 * repetition, and the route must reach the same total. Costs are compared rather than cells,
 * because several routes may be equally cheap. The two grounds lead the search down different
 * paths: plain, and with a toll for an end that should be avoided.
 */
import { expect, test } from 'vitest';
import type { GridCell } from '../../records/navigatorTypes';
import { AVOID_COST, GridGraph } from './gridSearch';
import { sineNoise } from './sineNoise';

const SIZE = 12;
const cellAt = (gx: number, gy: number): GridCell => ({ gx, gy });

/** A fifth of the cells are walls, some are very dear. */
function wildGround(seed: number): number[][] {
  return Array.from({ length: SIZE }, (_, gx) =>
    Array.from({ length: SIZE }, (_, gy) => {
      const luck = sineNoise(seed * 1000 + gx * SIZE + gy);
      if (luck < 0.2) return 0;
      // Weights above 360 span more levels than the search's ring of 512 has, as 4 * 360 = 1440,
      // so cells come round early.
      return luck > 0.9 ? 400 * luck : 1 + luck;
    }),
  );
}

/** Like an area under fire round the end of the way, with a second one in its middle. */
function avoidedGround(seed: number): number[][] {
  return wildGround(seed).map((column, gx) =>
    column.map((weight, gy) => {
      const away = Math.max(SIZE - 1 - gx, SIZE - 2 - gy);
      const charges = away < 2 ? 2 : away < 5 ? 1 : 0;
      // The cap keeps the heaviest cell at 2 + 2 * 60 = 122. Then 4 * 123 = 492 stays below the
      // ring's 512, which the search requires before it uses the toll.
      return weight === 0 ? 0 : Math.min(weight, 2) + charges * AVOID_COST;
    }),
  );
}

/** Lowers every cell's cost until nothing changes any more. */
function leastCost(weights: number[][], start: GridCell, end: GridCell): number {
  const cost = weights.map((column) => column.map(() => Number.POSITIVE_INFINITY));
  // The start's own weight is not paid, which matches a route that leaves out the first cell.
  cost[start.gx][start.gy] = 0;
  for (let changed = true; changed; ) {
    changed = false;
    for (let gx = 0; gx < SIZE; gx++) {
      for (let gy = 0; gy < SIZE; gy++) {
        const sides = [cost[gx - 1]?.[gy], cost[gx + 1]?.[gy], cost[gx][gy - 1], cost[gx][gy + 1]];
        const total = Math.min(...sides.map((side) => side ?? Number.POSITIVE_INFINITY)) + weights[gx][gy];
        // Infinity is not less than infinity, so cells not reached yet change nothing and the loop
        // can end.
        if (weights[gx][gy] === 0 || total >= cost[gx][gy]) continue;
        cost[gx][gy] = total;
        changed = true;
      }
    }
  }
  return cost[end.gx][end.gy];
}

test.each([
  ['wild ground', wildGround, 1],
  ['ground to avoid', avoidedGround, 1 + 2 * AVOID_COST],
])(
  'a route over %s costs the least that is possible, goes step by step and crosses no wall',
  (_, ground, weightAtEnd) => {
    const start = { gx: 0, gy: 0 };
    const end = { gx: SIZE - 1, gy: SIZE - 2 };
    let found = 0;
    for (let seed = 0; seed < 200; seed++) {
      const weights = ground(seed);
      weights[start.gx][start.gy] = 1;
      // With 121 the end counts as charged twice and the start not at all, so the search runs
      // backwards from the end.
      weights[end.gx][end.gy] = weightAtEnd;
      const route = new GridGraph(weights).search(start, end, cellAt);
      const least = leastCost(weights, start, end);
      if (least === Number.POSITIVE_INFINITY) {
        expect(route).toEqual([]);
        continue;
      }
      found++;
      expect(route.at(-1)).toEqual(end);
      expect(route.reduce((sum, cell) => sum + weights[cell.gx][cell.gy], 0)).toBeCloseTo(least, 8);
      let last: GridCell = start;
      for (const cell of route) {
        expect(Math.abs(cell.gx - last.gx) + Math.abs(cell.gy - last.gy)).toBe(1);
        expect(weights[cell.gx][cell.gy]).toBeGreaterThan(0);
        last = cell;
      }
    }
    // Grids without a way only check for an empty route, so enough others must have one.
    expect(found).toBeGreaterThan(50);
  },
);

test('a graph can be built again from its own cells', () => {
  const weights = wildGround(1);
  const grid = new GridGraph(weights).grid;
  expect(grid.map((column) => column.map((cell) => cell.weight))).toEqual(weights);
});

test('no way leads to or from a cell outside the grid', () => {
  // One column of three cells: gy 3 would land on the wall stored behind the column, gx 5 beyond
  // the whole array.
  const graph = new GridGraph([[1, 1, 1]]);
  const cell = { gx: 0, gy: 0 };
  for (const outside of [
    { gx: 5, gy: 1 },
    { gx: 0, gy: 3 },
  ]) {
    expect(graph.search(outside, cell, cellAt)).toEqual([]);
    expect(graph.search(cell, outside, cellAt)).toEqual([]);
  }
});
