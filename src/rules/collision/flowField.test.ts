/*
 * Checks distance fields on small maps drawn as text, where a dot is open ground. Each map becomes
 * a world with its own empty store of fields, so no test sees another's results. Goals are points,
 * answers are read by cell.
 */
import { expect, test } from 'vitest';
import { field } from './flowField';
import type { FlowField, ObstacleWorld } from './obstacleWorld';

const MAP = ['........', '.####...', '....#.#.', '###.##.#', '....#.#.'];

function world(map: readonly string[]): ObstacleWorld {
  const walk = Uint8Array.from([...map.join('')].map((cell) => (cell === '.' ? 1 : 0)));
  return {
    solid: [],
    staticCells: new Map(),
    cells: new Map(),
    near: [],
    fields: new Map(),
    pairs: 0,
    nx: map[0].length,
    ny: map.length,
    walk,
  };
}

function center(column: number, row: number) {
  return { x: column * 64 + 32, y: row * 64 + 32 };
}

function rows(way: FlowField | null, columns: number): number[][] {
  const values = [...(way ?? [])];
  return MAP.map((_, row) => values.slice(row * columns, (row + 1) * columns));
}

test('distances lead round walls and never across a corner', () => {
  // Walls and unreachable cells hold −1. Row 3, column 3 costs 20 by way of 15, not 17 diagonally
  // from 10, because a wall touches that corner.
  expect(rows(field(world(MAP), center(0, 4)), 8)).toEqual([
    [50, 55, 60, 65, 70, 75, 80, 85],
    [45, -1, -1, -1, -1, 80, 82, 87],
    [40, 35, 30, 25, -1, 85, -1, 92],
    [-1, -1, -1, 20, -1, -1, -1, -1],
    [0, 5, 10, 15, -1, -1, -1, -1],
  ]);
});

test('a goal on a wall is reached from the nearest free cell', () => {
  const w = world(MAP);
  // Cell (2, 3) is a wall; the centre of (2, 4) lies 0.98 cells away, that of (1, 4) 1.08.
  const way = field(w, { x: 2.1 * 64, y: 3.6 * 64 });
  expect(way?.[2 + 4 * 8]).toBe(0);
  expect(field(world(['##', '##']), center(0, 0))).toBeNull();
});

test('every goal has its way at once, however many are asked for, and keeps it', () => {
  const w = world(['.'.repeat(300)]);
  for (let i = 0; i < 300; i++) expect(field(w, center(i, 0))?.[i]).toBe(0);
  // Compares identity: an equal but newly built array would fail.
  expect(field(w, center(0, 0))).toBe(field(w, center(0, 0)));
});
