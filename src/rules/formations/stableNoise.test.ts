/*
 * Pins the hash to one known value, since a changed value would shift whatever is derived from it.
 */
import { expect, test } from 'vitest';
import { noise } from './stableNoise';

test('an id keeps its value, and each salt gives it another', () => {
  expect(noise('abc')).toBe(0.5813607128802687);
  expect(noise('abc', 0)).toBe(noise('abc'));
  expect(noise('abc', 53)).not.toBe(noise('abc'));
});

test('a character of two units counts once, with its first', () => {
  // The frog's second unit is skipped, while two lone first units both count.
  expect(noise('a🐸b')).toBe(noise('a\ud83db'));
  expect(noise('\ud83d\ud83d')).not.toBe(noise('\ud83d'));
});
