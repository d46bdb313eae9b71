/*
 * Checks the limits that tell a swipe from a scroll, decide whether a drag changes the panel, and
 * set how far the panel follows.
 */
import { expect, test } from 'vitest';
import { leadsOn, offsetOf, recognise } from './swipeRules';

test.each([
  [5, 10, 'scroll'],
  [6, 5, 'swipe'],
  [5, 0, 'unclear'],
  [8, 8, 'unclear'],
])('a finger that went %i px aside and %i px down means: %s', (dx, dy, expected) => {
  // Both signs are tried, since only the size of a movement may matter here.
  expect([recognise(dx, dy), recognise(-dx, -dy)]).toEqual([expected, expected]);
});

// The distance needed is 8% of the width, held between 28 and 54 px: 40 at 500, 28 at 320, 54 at
// 1000. Shorter drags need speed: 30 px in 93 ms is 0.323 px per ms, just over 0.32. With 59 px
// down, 60 aside fails, as 66.08 would be needed.
test.each([
  ['launchDialog', -40, 0, 1000, 500, true],
  ['launchDialog', -30, 0, 1000, 500, false],
  ['launchDialog', -30, 0, 93, 500, true],
  ['launchDialog', 300, 0, 100, 500, false],
  ['launchDialog', -28, 0, 1000, 320, true],
  ['launchDialog', -53, 0, 1000, 1000, false],
  ['launchDialog', -54, 0, 1000, 1000, true],
  ['deploymentDialog', 60, 0, 1000, 500, true],
  ['deploymentDialog', -60, 59, 1000, 500, false],
  ['offlineWorld', -60, 0, 1000, 500, false],
  ['gameLobbyDialog', 60, 0, 1000, 500, true],
])(
  '%s pushed by %i, %i px in %i ms, and %i px wide, gives way: %s',
  (panel, dx, dy, elapsed, width, expected) => {
    expect(leadsOn({ panel, dx, dy, elapsed }, width)).toBe(expected);
  },
);

test('a panel follows the finger, but only a little where it can not go', () => {
  expect(offsetOf({ panel: 'launchDialog', dx: -100 })).toBe(-100);
  expect(offsetOf({ panel: 'launchDialog', dx: 100 })).toBeCloseTo(18);
});
