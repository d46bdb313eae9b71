import type { Point } from '../../battle/state/battleTypes';
import { HEIGHT, WIDTH } from '../battlefield/battlefieldLayout';

/**
 * Entries of a list by where they stand. Finding targets and victims is the dearest work of a battle, so a
 * search meets nothing but packed numbers: the cells of a row lie end to end, and the part of a row that a
 * search touches is a single run of slots, from `rowStart` to `rowEnd`.
 */
export interface PlaceGrid {
  cellSize: number;
  columns: number;
  rows: number;
  /** First slot of each cell, row by row, and the end of the last. */
  starts: Int32Array;
  /** Per slot: the entry's place in its list, and where it stands. */
  places: Int32Array;
  xs: Float64Array;
  ys: Float64Array;
}

/** Only read while a grid is being filed. */
let cellOfEntry = new Int32Array(4096);
let xOfEntry = new Float64Array(4096);
let yOfEntry = new Float64Array(4096);

/** Files the entries at the given places, or all. In a cell they stand in the order given. */
export function filePlaces(
  entries: readonly Point[],
  listed?: readonly number[] | null,
  finest = 64,
): PlaceGrid {
  const count = listed ? listed.length : entries.length;
  // Few entries aren't worth thousands of cells.
  const cellSize = count < 100 ? 256 : count < 700 ? Math.max(128, finest) : finest;
  const columns = Math.ceil(WIDTH / cellSize);
  const rows = Math.ceil(HEIGHT / cellSize);
  const starts = new Int32Array(columns * rows + 1);
  const places = new Int32Array(count);
  const xs = new Float64Array(count);
  const ys = new Float64Array(count);
  const grid = { cellSize, columns, rows, starts, places, xs, ys };
  if (cellOfEntry.length < count) {
    cellOfEntry = new Int32Array(2 * count);
    xOfEntry = new Float64Array(2 * count);
    yOfEntry = new Float64Array(2 * count);
  }
  for (let i = 0; i < count; i++) {
    const { x, y } = entries[listed ? listed[i] : i];
    xOfEntry[i] = x;
    yOfEntry[i] = y;
    const cell = rowAt(grid, y) * columns + columnAt(grid, x);
    cellOfEntry[i] = cell;
    starts[cell]++;
  }
  // Each cell's start first stands at its end and moves down as the cell fills.
  for (let cell = 1; cell < starts.length; cell++) starts[cell] += starts[cell - 1];
  for (let i = count - 1; i >= 0; i--) {
    const slot = --starts[cellOfEntry[i]];
    places[slot] = listed ? listed[i] : i;
    xs[slot] = xOfEntry[i];
    ys[slot] = yOfEntry[i];
  }
  return grid;
}

/** Whoever is off the map is filed and looked for in its outermost cells. */
export function rowAt(grid: PlaceGrid, y: number): number {
  return Math.max(0, Math.min(grid.rows - 1, Math.floor(y / grid.cellSize)));
}

export function columnAt(grid: PlaceGrid, x: number): number {
  return Math.max(0, Math.min(grid.columns - 1, Math.floor(x / grid.cellSize)));
}

/** The first slot of a row that can lie within `reach` of `x`. */
export function rowStart(grid: PlaceGrid, row: number, x: number, reach: number): number {
  return grid.starts[row * grid.columns + columnAt(grid, x - reach)];
}

/** The slot behind the last that can. */
export function rowEnd(grid: PlaceGrid, row: number, x: number, reach: number): number {
  return grid.starts[row * grid.columns + columnAt(grid, x + reach) + 1];
}
