import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import type { Point } from '../state/battleTypes';

/**
 * Entries of a list by where they stand. Finding targets and victims is the dearest work of a battle, so a
 * search meets nothing but packed numbers: the cells of a row lie end to end, and each row that a search
 * touches is a single run of slots, from `rowStart` to `rowEnd`.
 */
export interface PlaceGrid {
  /** First slot of each cell, row by row, and the end of the last. */
  starts: Int32Array;
  /** Per slot: the entry's place in its list, and where it stands. */
  places: Int32Array;
  xs: Float64Array;
  ys: Float64Array;
}

export const PLACE_CELL = 64;
export const COLUMNS = Math.ceil(WIDTH / PLACE_CELL);
const ROWS = Math.ceil(HEIGHT / PLACE_CELL);

/** Files the entries at the given places. In a cell they stand in the order of the list. */
export function filePlaces(entries: readonly Point[], listed: readonly number[]): PlaceGrid {
  const count = listed.length;
  const starts = new Int32Array(COLUMNS * ROWS + 1);
  const cells = new Int32Array(count);
  for (let i = 0; i < count; i++) {
    const { x, y } = entries[listed[i]];
    cells[i] = rowAt(y) * COLUMNS + columnAt(x);
    starts[cells[i] + 1]++;
  }
  for (let cell = 1; cell < starts.length; cell++) starts[cell] += starts[cell - 1];

  const places = new Int32Array(count);
  const xs = new Float64Array(count);
  const ys = new Float64Array(count);
  const next = starts.slice();
  for (let i = 0; i < count; i++) {
    const slot = next[cells[i]]++;
    const { x, y } = entries[listed[i]];
    places[slot] = listed[i];
    xs[slot] = x;
    ys[slot] = y;
  }
  return { starts, places, xs, ys };
}

/** Whoever is off the map is filed and looked for in its outermost cells. */
export function rowAt(y: number): number {
  return Math.max(0, Math.min(ROWS - 1, Math.floor(y / PLACE_CELL)));
}

/** The first slot of a row that can lie within `reach` of `x`. */
export function rowStart(grid: PlaceGrid, row: number, x: number, reach: number): number {
  return grid.starts[row * COLUMNS + columnAt(x - reach)];
}

/** The slot behind the last that can. */
export function rowEnd(grid: PlaceGrid, row: number, x: number, reach: number): number {
  return grid.starts[row * COLUMNS + columnAt(x + reach) + 1];
}

export function columnAt(x: number): number {
  return Math.max(0, Math.min(COLUMNS - 1, Math.floor(x / PLACE_CELL)));
}
