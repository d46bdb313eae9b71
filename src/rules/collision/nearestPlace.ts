import { isFarFrom, type PlaceGrid, rowAt, rowEnd, rowStart } from './placeGrid';

/** The nearest entry that a search has found, so far. */
export interface Nearest {
  /** Its place in the list, −1 for none. */
  place: number;
  squaredDistance: number;
}

/**
 * Replaces `nearest` by an entry within the range that is nearer, or as near and earlier in the list. Looks
 * row by row outward from (x, y), and no further than the nearest found so far. Entries closer than `inner`
 * don't count.
 */
export function searchNearest(
  grid: PlaceGrid,
  x: number,
  y: number,
  range: number,
  nearest: Nearest,
  inner = 0,
): void {
  if (isFarFrom(grid, x, y, range)) return;
  const { cellSize, rows } = grid;
  const own = rowAt(grid, y);
  searchRow(grid, own, x, y, range, nearest, inner);
  for (let row = own + 1; row < rows; row++) {
    if (isBeyond(row * cellSize - y, range, nearest)) break;
    searchRow(grid, row, x, y, range, nearest, inner);
  }
  for (let row = own - 1; row >= 0; row--) {
    if (isBeyond(y - (row + 1) * cellSize, range, nearest)) break;
    searchRow(grid, row, x, y, range, nearest, inner);
  }
}

/** Whether any entry lies between two distances. */
export function isAnyBetween(grid: PlaceGrid, x: number, y: number, inner: number, outer: number): boolean {
  if (isFarFrom(grid, x, y, outer)) return false;
  const { xs, ys } = grid;
  const lastRow = rowAt(grid, y + outer);
  for (let row = rowAt(grid, y - outer); row <= lastRow; row++) {
    const end = rowEnd(grid, row, x, outer);
    for (let slot = rowStart(grid, row, x, outer); slot < end; slot++) {
      const dx = xs[slot] - x;
      const dy = ys[slot] - y;
      const distance = dx * dx + dy * dy;
      if (distance >= inner * inner && distance <= outer * outer) return true;
    }
  }
  return false;
}

function isBeyond(gap: number, range: number, { squaredDistance }: Nearest): boolean {
  return gap > range || gap * gap > squaredDistance;
}

function searchRow(
  grid: PlaceGrid,
  row: number,
  x: number,
  y: number,
  range: number,
  nearest: Nearest,
  inner: number,
): void {
  // The margin keeps those who are exactly as near.
  const reach = Math.min(range, Math.sqrt(nearest.squaredDistance) + 0.001);
  const { places, xs, ys } = grid;
  const end = rowEnd(grid, row, x, reach);
  for (let slot = rowStart(grid, row, x, reach); slot < end; slot++) {
    const dx = xs[slot] - x;
    const dy = ys[slot] - y;
    const distance = dx * dx + dy * dy;
    if (distance > nearest.squaredDistance || distance > range * range || distance < inner * inner) continue;
    if (distance === nearest.squaredDistance && places[slot] > nearest.place) continue;
    if (Math.abs(dx) > range || Math.abs(dy) > range) continue;
    nearest.place = places[slot];
    nearest.squaredDistance = distance;
  }
}
