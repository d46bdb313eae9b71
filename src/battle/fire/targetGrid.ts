import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import type { Target } from './combatTargets';

/**
 * Targets by place. Choosing targets is the dearest work of a battle, so a search meets nothing but packed
 * numbers: the slots of a row of cells lie end to end, and each row is one run through the arrays.
 */
export interface TargetGrid {
  /** First slot of each cell, row by row, and the end of the last. */
  starts: Int32Array;
  /** Per slot: the target's place in its list, and where it stands. */
  places: Int32Array;
  xs: Float64Array;
  ys: Float64Array;
}

const CELL = 64;
export const COLUMNS = Math.ceil(WIDTH / CELL);
const ROWS = Math.ceil(HEIGHT / CELL);

/** Files the targets at the given places of a list. In a cell they stand in list order. */
export function fileTargets(entries: readonly Target[], listed: readonly number[]): TargetGrid {
  const count = listed.length;
  const starts = new Int32Array(COLUMNS * ROWS + 1);
  const cells = new Int32Array(count);
  for (let i = 0; i < count; i++) {
    const { x, y } = entries[listed[i]];
    cells[i] = row(y) * COLUMNS + column(x);
    starts[cells[i] + 1]++;
  }
  for (let cell = 1; cell < starts.length; cell++) starts[cell] += starts[cell - 1];

  const grid = {
    starts,
    places: new Int32Array(count),
    xs: new Float64Array(count),
    ys: new Float64Array(count),
  };
  const next = starts.slice();
  for (let i = 0; i < count; i++) {
    const slot = next[cells[i]]++;
    const { x, y } = entries[listed[i]];
    grid.places[slot] = listed[i];
    grid.xs[slot] = x;
    grid.ys[slot] = y;
  }
  return grid;
}

/** Whoever is off the map is filed and looked for in its outermost cells. */
export function column(x: number): number {
  return Math.max(0, Math.min(COLUMNS - 1, Math.floor(x / CELL)));
}

export function row(y: number): number {
  return Math.max(0, Math.min(ROWS - 1, Math.floor(y / CELL)));
}
