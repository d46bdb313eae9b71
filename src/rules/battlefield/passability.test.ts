/*
 * Checks where one may stand and which straight ways are free, mostly with coordinates just to
 * either side of a limit.
 */
import { expect, test } from 'vitest';
import { passable, segmentPassable } from './passability';

// The first building stands at (1080, 686) and is 45 wide and 31 high.
test('one may stand on the edge of a building’s margin, not inside it', () => {
  // The margin ends at 1080 - 12 = 1068, and that edge itself still counts as free.
  expect(passable(1068, 700)).toBe(true);
  expect(passable(1068.01, 700)).toBe(false);
  expect(passable(1068.01, 700, 'ghost')).toBe(true);
});

test.each([
  ['through a building', { x: 1000, y: 700 }, { x: 1200, y: 700 }, false],
  ['along the edge of its margin', { x: 1000, y: 686 - 12.1 }, { x: 1200, y: 686 - 12.1 }, true],
  ['slanted over a corner of its margin', { x: 1057.9, y: 683.9 }, { x: 1077.9, y: 663.9 }, false],
  ['slanted past that corner', { x: 1057.8, y: 683.9 }, { x: 1077.8, y: 663.9 }, true],
  ['out of the battlefield', { x: 200, y: 900 }, { x: 10, y: 900 }, false],
  ['from nowhere', { x: Number.NaN, y: 900 }, { x: 200, y: 900 }, false],
  ['to infinity', { x: 200, y: 900 }, { x: Number.POSITIVE_INFINITY, y: 900 }, false],
])('a way %s', (_, a, b, free) => {
  expect(segmentPassable(a, b)).toBe(free);
});

test('a ghost may leave the battlefield between two places inside', () => {
  const a = { x: 300, y: 280 };
  const b = { x: 2048, y: 80 };
  // Both ends lie above y = 300, so `wellInside` cannot shorten the vehicle's test.
  expect(segmentPassable(a, b, 'vehicle')).toBe(false);
  expect(segmentPassable(a, b, 'ghost')).toBe(true);
});
