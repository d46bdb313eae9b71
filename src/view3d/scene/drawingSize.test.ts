/*
 * Tests how many pixels are drawn for a page pixel on desktops, phones and tablets.
 */
import { expect, test } from 'vitest';
import { pixelRatio } from './drawingSize';

const phone = (ratio: number) => ({ enabled: true, pixelRatio: ratio });

// The tablet with high resolution is held by its shorter side: 1080 / 800 = 1.35 is less than 1920
// / 1280 = 1.5.
test.each([
  ['a sharp desktop screen', [1600, 900, true, 2, undefined], 1],
  ['a desktop that zooms out', [1600, 900, false, 0.8, undefined], 0.8],
  ['a phone', [844, 390, false, 3, phone(2)], 1],
  ['a large tablet', [1600, 900, false, 2, phone(2)], 0.8],
  ['a phone with high resolution', [844, 390, true, 3, phone(2)], 2],
  ['a tablet with high resolution', [1280, 800, true, 2, phone(2)], 1.35],
  ['a weak phone', [844, 390, true, 3, phone(1.2)], 1.2],
] as const)('%s draws as many pixels as it can bear', (_device, [w, h, high, device, profile], ratio) => {
  expect(pixelRatio(w, h, high, device, profile)).toBeCloseTo(ratio);
});
