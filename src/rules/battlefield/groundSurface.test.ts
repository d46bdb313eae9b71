/*
 * Compares the bucketed lookup of `surfaceAt` with a plain search from the last patch to the
 * first.
 */
import { expect, test } from 'vitest';
import { surfaceAt, surfacePatches } from './groundSurface';

test('where patches of ground overlap, the last one lies on top', () => {
  // One of the 145 scattered patches has its centre outside the outline.
  expect(surfacePatches).toHaveLength(144);
  for (let x = 0; x < 4500; x += 90) {
    for (let y = 0; y < 2300; y += 90) {
      const top = surfacePatches.findLast((p) => ((x - p.x) / p.rx) ** 2 + ((y - p.y) / p.ry) ** 2 < 1);
      expect(surfaceAt(x, y)).toBe(top?.kind ?? 'dry');
    }
  }
});
