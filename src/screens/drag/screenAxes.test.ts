/*
 * Checks the geometry that lets a finger move a control over the screen: keeping a button in view,
 * turning a screen shift into `left` and `top`, and limiting a slide at the edges. Each case calls
 * a pure function with plain numbers, so no page is needed.
 */
import { expect, test } from 'vitest';
import { alongAxes, clampPoint, limitSlide } from './screenAxes';

/**
 * For a button of 100 by 40 this leaves x from 0 to 700 and y from 0 to 360, so 780 and -30 end at
 * 700 and 0.
 */
const VIEW = { x: 0, y: 0, width: 800, height: 400 };

test.each([
  [
    { x: 100, y: 100 },
    { x: 100, y: 100 },
  ],
  [
    { x: 780, y: -30 },
    { x: 700, y: 0 },
  ],
])('a button that is moved to %o stands at %o', (to, place) => {
  expect(clampPoint(to.x, to.y, 100, 40, VIEW)).toEqual(place);
});

test('a button wider than the screen begins at its left edge', () => {
  // 800 - 900 is negative and counts as 0, which leaves x = 0 as the only choice.
  expect(clampPoint(50, 50, 900, 40, VIEW)).toEqual({ x: 0, y: 50 });
});

test.each([
  ['in plain surroundings', { x: 1, y: 0 }, { x: 0, y: 1 }],
  ['in a mirror', { x: -1, y: 0 }, { x: 0, y: 1 }],
  ['at half the size, turned by a quarter', { x: 0, y: 0.5 }, { x: -0.5, y: 0 }],
])('a button %s follows the finger', (_, left, top) => {
  // In the turned case the determinant is 0.25, so the answer is `left` 80 and `top` -60.
  const shift = alongAxes({ left, top }, { x: 30, y: 40 });
  // Multiplying back through the axes must give the finger's shift again. A null answer would
  // become 0, 0 and fail.
  expect({
    x: left.x * (shift?.left ?? 0) + top.x * (shift?.top ?? 0),
    y: left.y * (shift?.left ?? 0) + top.y * (shift?.top ?? 0),
  }).toEqual({ x: 30, y: 40 });
});

test('a button that is folded to a line can not be moved', () => {
  // Both properties push the same way, so the determinant is 0.
  expect(alongAxes({ left: { x: 1, y: 0 }, top: { x: 1, y: 0 } }, { x: 30, y: 40 })).toBeNull();
});

// Ending at 790 of 800 leaves 10 pixels to the right. A dial already at -20 may not go further
// left, but is not pushed back either.
test.each([
  { from: [700, 790], slide: 40, moves: 10 },
  { from: [700, 790], slide: -900, moves: -700 },
  { from: [-20, 60], slide: -30, moves: 0 },
])('a dial from $from slides by $moves instead of $slide pixels', ({ from: [start, end], slide, moves }) => {
  expect(limitSlide(slide, start, end, 800)).toBeCloseTo(moves);
});
