import type { Point } from '../../records/battleTypes';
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
  /** Around all entries. */
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/** Some entries of a list, as they are entered one by one. Whoever files them again and again keeps the column. */
export interface PlaceColumn {
  count: number;
  /** Their places in the list, and where they stand. */
  places: Int32Array;
  xs: Float64Array;
  ys: Float64Array;
}

export function newColumn(size = 64): PlaceColumn {
  return { count: 0, places: new Int32Array(size), xs: new Float64Array(size), ys: new Float64Array(size) };
}

export function enterPlace(column: PlaceColumn, place: number, x: number, y: number): void {
  if (column.count === column.places.length) widen(column);
  const slot = column.count++;
  column.places[slot] = place;
  column.xs[slot] = x;
  column.ys[slot] = y;
}

function widen(column: PlaceColumn): void {
  const { places, xs, ys } = column;
  Object.assign(column, newColumn(4 * places.length), { count: column.count });
  column.places.set(places);
  column.xs.set(xs);
  column.ys.set(ys);
}

/** Only read while a grid is being filed. */
const filed = newColumn(4096);
let cellOfEntry = new Int32Array(4096);

/** Files the entries at the given places, or all. In a cell they stand in the order given. */
export function filePlaces(entries: readonly Point[], listed?: readonly number[] | null): PlaceGrid {
  const count = listed ? listed.length : entries.length;
  filed.count = 0;
  for (let i = 0; i < count; i++) {
    const place = listed ? listed[i] : i;
    const { x, y } = entries[place];
    enterPlace(filed, place, x, y);
  }
  return fileColumn(filed);
}

/**
 * The same for whoever has looked at every entry before.
 * Making the arrays is half of the work: whoever files in every step hands in the grid that he no longer needs,
 * and gets it back when it is large enough. Its arrays may then be longer than the column.
 */
export function fileColumn(column: PlaceColumn, finest = 64, spent?: PlaceGrid | null): PlaceGrid {
  const { count } = column;
  // Few entries aren't worth thousands of cells.
  const cellSize = count < 100 ? 256 : count < 700 ? Math.max(128, finest) : finest;
  const fits = spent?.cellSize === cellSize && spent.places.length >= count;
  const grid = fits ? spent : emptyGrid(cellSize, count);
  const { columns, starts, places, xs, ys } = grid;
  const { places: enteredPlaces, xs: enteredXs, ys: enteredYs } = column;
  starts.fill(0);
  if (cellOfEntry.length < count) cellOfEntry = new Int32Array(2 * count);
  let left = Number.POSITIVE_INFINITY;
  let right = Number.NEGATIVE_INFINITY;
  let top = Number.POSITIVE_INFINITY;
  let bottom = Number.NEGATIVE_INFINITY;
  for (let i = 0; i < count; i++) {
    const x = enteredXs[i];
    const y = enteredYs[i];
    if (x < left) left = x;
    if (x > right) right = x;
    if (y < top) top = y;
    if (y > bottom) bottom = y;
    const cell = rowAt(grid, y) * columns + columnAt(grid, x);
    cellOfEntry[i] = cell;
    starts[cell]++;
  }
  grid.left = left;
  grid.right = right;
  grid.top = top;
  grid.bottom = bottom;
  // Each cell's start first stands at its end and moves down as the cell fills.
  let filled = 0;
  for (let cell = 0; cell < starts.length; cell++) {
    filled += starts[cell];
    starts[cell] = filled;
  }
  for (let i = count - 1; i >= 0; i--) {
    const slot = --starts[cellOfEntry[i]];
    places[slot] = enteredPlaces[i];
    xs[slot] = enteredXs[i];
    ys[slot] = enteredYs[i];
  }
  return grid;
}

/** The arrays share one piece of memory: four pieces take three times as long to get and to give back. */
function emptyGrid(cellSize: number, count: number): PlaceGrid {
  const columns = Math.ceil(WIDTH / cellSize);
  const rows = Math.ceil(HEIGHT / cellSize);
  const cells = columns * rows;
  const memory = new ArrayBuffer(20 * count + 4 * (cells + 1));
  return {
    cellSize,
    columns,
    rows,
    starts: new Int32Array(memory, 20 * count, cells + 1),
    places: new Int32Array(memory, 16 * count, count),
    xs: new Float64Array(memory, 0, count),
    ys: new Float64Array(memory, 8 * count, count),
    left: 0,
    right: 0,
    top: 0,
    bottom: 0,
  };
}

/** Whoever is off the map is filed and looked for in its outermost cells. */
export function rowAt(grid: PlaceGrid, y: number): number {
  return Math.max(0, Math.min(grid.rows - 1, y / grid.cellSize)) | 0;
}

export function columnAt(grid: PlaceGrid, x: number): number {
  return Math.max(0, Math.min(grid.columns - 1, x / grid.cellSize)) | 0;
}

/** Whether no entry can lie within `reach` of a point: true for most searches far behind the lines. */
export function isFarFrom(grid: PlaceGrid, x: number, y: number, reach: number): boolean {
  return x - grid.right > reach || grid.left - x > reach || y - grid.bottom > reach || grid.top - y > reach;
}

/** The first slot of a row that can lie within `reach` of `x`. */
export function rowStart(grid: PlaceGrid, row: number, x: number, reach: number): number {
  return grid.starts[row * grid.columns + columnAt(grid, x - reach)];
}

/** The slot behind the last that can. */
export function rowEnd(grid: PlaceGrid, row: number, x: number, reach: number): number {
  return grid.starts[row * grid.columns + columnAt(grid, x + reach) + 1];
}
