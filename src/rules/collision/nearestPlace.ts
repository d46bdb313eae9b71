import type { Point } from '../../records/battleTypes';
import { isFarFrom, type PlaceGrid, rowAt, rowEnd, rowStart } from './placeGrid';

/** The nearest entry that a search has found, so far. */
export interface Nearest {
  /** Its place in the list, −1 for none. */
  place: number;
  squaredDistance: number;
}

/**
 * Replaces `nearest` by an entry within the range that is nearer, or as near and earlier in the list. Looks
 * row by row outward from a point, and no further than the nearest found so far. Entries closer than `inner`
 * don't count.
 *
 * The searches of this file take points, and keep their numbers in variables: each call with a fraction among its
 * arguments makes garbage. And each stands apart from the question whether anybody is near: an engine compiles a
 * function by what it has mostly done, and before two armies meet nobody ever is.
 */
export function searchNearest(
  grid: PlaceGrid,
  from: Point,
  range: number,
  nearest: Nearest,
  inner = 0,
): void {
  if (!isFarFrom(grid, from.x, from.y, range)) searchRows(grid, from, range, nearest, inner);
}

function searchRows(grid: PlaceGrid, { x, y }: Point, range: number, nearest: Nearest, inner: number): void {
  const { cellSize, rows, places, xs, ys } = grid;
  let { place, squaredDistance: shortest } = nearest;
  let row = rowAt(grid, y);
  let gap = 0;
  let above = row - 1;
  let below = row + 1;
  while (row < rows && gap <= range && gap * gap <= shortest) {
    // The margin keeps those who are exactly as near.
    const reach = Math.sqrt(Math.min(shortest, range * range) - gap * gap) + 0.001;
    const end = rowEnd(grid, row, x, reach);
    for (let slot = rowStart(grid, row, x, reach); slot < end; slot++) {
      const dx = xs[slot] - x;
      const dy = ys[slot] - y;
      const distance = dx * dx + dy * dy;
      if (distance > shortest || distance > range * range || distance < inner * inner) continue;
      if (distance === shortest && places[slot] > place) continue;
      place = places[slot];
      shortest = distance;
    }
    const gapAbove = above < 0 ? Number.POSITIVE_INFINITY : y - (above + 1) * cellSize;
    const gapBelow = below === rows ? Number.POSITIVE_INFINITY : below * cellSize - y;
    gap = Math.min(gapAbove, gapBelow);
    row = gapAbove < gapBelow ? above-- : below++;
  }
  nearest.place = place;
  nearest.squaredDistance = shortest;
}

/** Whether any entry lies between two distances. */
export function isAnyBetween(grid: PlaceGrid, from: Point, inner: number, outer: number): boolean {
  return !isFarFrom(grid, from.x, from.y, outer) && isAnyInRows(grid, from, inner, outer);
}

function isAnyInRows(grid: PlaceGrid, { x, y }: Point, inner: number, outer: number): boolean {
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

/** Entries that a search has found: their places in the list, in no order, and how far away they are. */
export interface Found {
  count: number;
  places: Int32Array;
  squaredDistances: Float64Array;
}

export function newFound(size = 1024): Found {
  return { count: 0, places: new Int32Array(size), squaredDistances: new Float64Array(size) };
}

export function addFound(found: Found, place: number, squaredDistance: number): void {
  if (found.count === found.places.length) widen(found);
  found.places[found.count] = place;
  found.squaredDistances[found.count++] = squaredDistance;
}

function widen(found: Found): void {
  const { count, places, squaredDistances } = found;
  Object.assign(found, newFound(2 * places.length), { count });
  found.places.set(places);
  found.squaredDistances.set(squaredDistances);
}

/** Finds all entries between two distances. Whoever searches again and again hands in the same record. */
export function findBetween(grid: PlaceGrid, from: Point, inner: number, outer: number, found: Found): void {
  found.count = 0;
  if (!isFarFrom(grid, from.x, from.y, outer)) findInRows(grid, from, inner, outer, found);
}

function findInRows(grid: PlaceGrid, { x, y }: Point, inner: number, outer: number, found: Found): void {
  const { places, xs, ys } = grid;
  const lastRow = rowAt(grid, y + outer);
  for (let row = rowAt(grid, y - outer); row <= lastRow; row++) {
    const end = rowEnd(grid, row, x, outer);
    for (let slot = rowStart(grid, row, x, outer); slot < end; slot++) {
      const dx = xs[slot] - x;
      const dy = ys[slot] - y;
      const distance = dx * dx + dy * dy;
      if (distance < inner * inner || distance > outer * outer) continue;
      addFound(found, places[slot], distance);
    }
  }
}
