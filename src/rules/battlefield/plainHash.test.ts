/*
 * Holds the hash to fixed values and to its reading of characters beyond 16 bits.
 */
import { expect, test } from 'vitest';
import { plainHash } from './plainHash';

test('the plain hash keeps all 32 bits of every product', () => {
  // An ordinary product could exceed 2 ** 53 and lose low bits.
  expect(plainHash('abc')).toBe(0x1a47e90b);
  expect(plainHash('abc') % 1000).toBe(331);
});

test('a character beyond the 16-bit range counts by its first unit', () => {
  expect(plainHash('😀')).toBe(plainHash('\ud83d'));
});
