/*
 * Pins down how the grid answers searches: which cells a radius touches, in which order items come
 * back, and when positions are read. Most tests share one list, whose order matters because
 * results are compared by place in it.
 */
import { expect, test } from 'vitest';
import { SpatialIndex } from './spatialIndex';

/**
 * With cells of 300, 'corner' and 'near' share cell 0,0. 'outside' lands in column -33334, beyond
 * the range of number keys, so it is filed under a string key.
 */
const ITEMS = [
  { id: 'far', x: 950, y: 10 },
  { id: 'right', x: 310, y: 10 },
  { id: 'below', x: 10, y: 310 },
  { id: 'corner', x: 290, y: 290 },
  { id: 'outside', x: -1e7, y: 5 },
  { id: 'near', x: 5, y: 5 },
];

function ids(items: { id: string }[]): string[] {
  return items.map((item) => item.id);
}

test('a query answers whole cells, in the order of the list', () => {
  const index = new SpatialIndex(ITEMS);
  expect(ids(index.query(100, 100, 0))).toEqual(['corner', 'near']);
  expect(ids(index.query(100, 100, 250))).toEqual(['right', 'below', 'corner', 'near']);
  expect(ids(index.query(-1e7, 0, 10))).toEqual(['outside']);
});

test('a visit goes cell by cell and tells the place in the list', () => {
  const seen: [string, number][] = [];
  new SpatialIndex(ITEMS).visit(100, 100, 250, (item, order) => seen.push([item.id, order]));
  expect(seen).toEqual([
    ['corner', 3],
    ['near', 5],
    ['below', 2],
    ['right', 1],
  ]);
});

test('the first match ends the search', () => {
  const seen: string[] = [];
  const index = new SpatialIndex(ITEMS);
  // `push` returns the new length, so the predicate first holds at the second item.
  expect(index.some(100, 100, 250, (item) => seen.push(item.id) === 2)).toBe(true);
  expect(seen).toEqual(['corner', 'near']);
  expect(index.some(2000, 2000, 250, () => true)).toBe(false);
});

test('an unlimited radius reaches everything and comes to an end', () => {
  // An infinite radius is cut to the block of used cells; 'outside' would stretch that block by
  // over 33,000 columns.
  const index = new SpatialIndex(ITEMS.filter((item) => item.id !== 'outside'));
  expect(index.query(0, 0, Infinity)).toHaveLength(5);
  expect(index.query(Number.NaN, 0, 100)).toEqual([]);
});

test('a rebuild forgets the old list and reads the positions anew', () => {
  const moving = { id: 'moving', x: 10, y: 10 };
  const index = new SpatialIndex([...ITEMS, moving]);
  moving.x = 700;
  expect(ids(index.query(10, 10, 0))).toContain('moving');
  index.rebuild([moving]);
  expect(index.entries).toEqual([{ item: moving, order: 0 }]);
  expect(index.cells.size).toBe(1);
  expect(ids(index.query(700, 10, 0))).toEqual(['moving']);
});
