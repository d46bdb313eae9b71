/*
 * Checks named shapes built from stacked outlines: their counts of corners and triangles, names
 * that have no shape, and which points lie inside.
 */
import { expect, test } from 'vitest';
import { contains, loftedGeometry, rings } from './loftedShapes';

test.each([
  ['proto-wheel', 2, 8, 12],
  ['proto-hull', 3, 8, 44],
  ['proto-track', 3, 8, 44],
  ['proto-type59', 4, 16, 124],
  ['proto-abrams', 3, 8, 44],
])('%s has %d layers of %d corners and %d triangles', (name, layers, corners, triangles) => {
  const shape = rings(name);
  expect(shape?.map(({ outline }) => outline.length)).toEqual(Array(layers).fill(corners));
  const geometry = loftedGeometry(name);
  // Three positions for each triangle, none shared. The hull's 44 are 2 × 8 × 2 for the walls and
  // 2 × 6 for the ends.
  expect(geometry?.attributes.position.count).toBe(3 * triangles);
});

test.each(['hull', 'proto-', 'proto-boat', 'proto-constructor', 'proto-toString'])(
  '%s is no shape',
  (name) => {
    expect(rings(name)).toBeNull();
    expect(loftedGeometry(name)).toBeNull();
    expect(contains(name, 0, 0, 0)).toBe(false);
  },
);

test('a point on the outline lies in the shape, one beyond it does not', () => {
  expect(contains('proto-hull', 0, 0, 0)).toBe(true);
  // At 0.08 the edge itself counts as inside; at 0.3 the same sideways distance is already beyond
  // it.
  expect(contains('proto-hull', 0, 0.5, 0.08)).toBe(true);
  expect(contains('proto-hull', 0, 0.5, 0.3)).toBe(false);
  expect(contains('proto-hull', 0, 0, 0.6)).toBe(false);
});
