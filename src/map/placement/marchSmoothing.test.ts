/*
 * Checks that smoothMarch reduces finished strokes to few route points while keeping their ends
 * and shape, and that it holds back the newest points of an unfinished one.
 */
import { describe, expect, test } from 'vitest';
import type { StrokeSample } from '../../page/state/orderState';
import { smoothMarch } from './marchSmoothing';

/** A stroke on a screen that shows four world units a pixel. */
function stroke(count: number, y: (x: number) => number): StrokeSample[] {
  return Array.from({ length: count }, (_, i) => {
    const x = i * 5;
    return { x, y: y(x), world: { x: x * 4, y: y(x) * 4 } };
  });
}

const flat = () => 100;
const winding = (x: number) => 300 + 80 * Math.sin(x / 15);

describe('a finished stroke', () => {
  test.each([
    ['a single point', stroke(1, flat), 0],
    ['two points', stroke(2, flat), 2],
    ['a straight line', stroke(50, flat), 2],
    ['a trembling straight line', stroke(50, (x) => 100 + (x % 2)), 2],
    ['a long winding line', stroke(2000, winding), 64],
  ])('%s gives a route of as few points as it needs', (_, samples, points) => {
    const route = smoothMarch(samples);
    expect(route).toHaveLength(points);
    if (points === 0) return;
    expect(route[0]).toEqual(samples[0].world);
    expect(route.at(-1)).toEqual(samples.at(-1)?.world);
  });

  test('follows the line that was drawn', () => {
    const samples = stroke(60, winding);
    // x / 4 leads back to screen pixels, and the limit of 40 world units is 10 pixels.
    for (const { x, y } of smoothMarch(samples)) expect(Math.abs(y - winding(x / 4) * 4)).toBeLessThan(40);
  });
});

// The settled count is min(n - 1, max(2, n - 2)): for 10 samples min(9, 8) is 8, for 2 samples
// min(1, 2) is 1.
test.each([
  [2, 1],
  [3, 2],
  [10, 8],
])('of a stroke of %i points that goes on, %i are settled', (count, settled) => {
  expect(smoothMarch(stroke(count, winding), false)).toHaveLength(settled);
});
