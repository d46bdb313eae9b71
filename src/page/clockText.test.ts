/*
 * Covers the clamp at zero, rounding down, and minutes beyond two digits.
 */
import { expect, test } from 'vitest';
import { time } from './clockText';

test.each([
  [-3, '00:00'],
  [59.9, '00:59'],
  [6000, '100:00'],
])('%f seconds read %s', (seconds, text) => {
  expect(time(seconds)).toBe(text);
});
