/*
 * Checks that zones are held near the map's edges, that stored shares turn into corners, and that
 * unusable stored text gives null.
 */
import { expect, test } from 'vitest';
import { readPlaces, storedCorner, zoneCorner } from './zonePlaces';

const MAP = { width: 800, height: 400 };
const ZONE = { width: 100, height: 100 };

test('a rotation zone stays on the map with 70 % of its sides', () => {
  // Three tenths of a side may lie outside: 30 on the left, and 400 − 70 = 330 at the bottom.
  expect(zoneCorner(MAP, ZONE, { x: -90, y: 390 })).toEqual({ x: -30, y: 330 });
  expect(zoneCorner(MAP, ZONE, { x: 300, y: 200 })).toEqual({ x: 300, y: 200 });
});

test('a moved zone stands at the same share of another screen', () => {
  const place = { x: 0.5, y: 0.25 };
  expect(storedCorner(MAP, ZONE, place)).toEqual({ x: 350, y: 50 });
  // 0.5 × 400 − 50 and 0.25 × 800 − 50 both give 150.
  expect(storedCorner({ width: 400, height: 800 }, ZONE, place)).toEqual({ x: 150, y: 150 });
});

// A share written as text is not a finite number, and the last case holds zone 1 only.
test.each([null, 'no JSON', 'null', '{"0":{"x":"1","y":2}}', '{"1":{"x":1,"y":2}}'])(
  'a zone whose stored place is %j keeps its own',
  (text) => expect(storedCorner(MAP, ZONE, readPlaces(text)[0])).toBeNull(),
);
