/*
 * Checks that cropRect limits the zoom and keeps the square inside the picture.
 */
import { expect, test } from 'vitest';
import { cropRect } from './iconCrop';

// In the second row zoom 9 counts as 4: the side is 200 / 4 = 50, and x is 200 - 25 = 175.
test.each([
  ['the largest square in the middle', [400, 200, 1, 200, 100], { x: 100, y: 0, size: 200 }],
  ['a quarter of the shorter side at most', [400, 200, 9, 200, 100], { x: 175, y: 75, size: 50 }],
  ['nothing beyond the left and lower edge', [400, 200, 2, -50, 900], { x: 0, y: 100, size: 100 }],
  ['nothing beyond the right and upper edge', [200, 400, 1, 900, -50], { x: 0, y: 0, size: 200 }],
] as const)('an icon is cut out of %s', (_, [width, height, zoom, x, y], square) => {
  expect(cropRect(width, height, zoom, x, y)).toEqual(square);
});
