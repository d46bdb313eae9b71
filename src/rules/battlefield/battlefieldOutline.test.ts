/*
 * Holds the quick answers of the outline against its exact edges. `verticalBoundsAt` and
 * `boundsAt` compute the edges afresh and serve as the reference for `inside` and `isWellInside`,
 * which can settle a question from a fixed rim or a table. The sweeps gather failing points in a
 * list, so one failed run shows them all.
 */
import { expect, test } from 'vitest';
import { HEIGHT, WIDTH } from './battlefieldLayout';
import { boundary, boundsAt, constrain, inside, isWellInside, verticalBoundsAt } from './battlefieldOutline';

test('the outline is a closed polygon on the edge of the battlefield', () => {
  expect(boundary).toHaveLength(244);
  expect(boundary[0].x).toBe(85);
  expect(boundary[0].y).toBeCloseTo(256.65, 2);
  expect(boundary[36].y).toBeCloseTo(63.4, 2);
  expect(Math.min(...boundary.map((point) => point.y))).toBe(boundary[36].y);

  // The side edges begin and end where the top and bottom edges have already bent inward.
  const outside = boundary.filter((point) => !inside(point.x, point.y));
  // The side rows start at y = 225, above the top edge, which lies near 256.65 at this corner. The
  // right side runs down and the left side back up, hence the order.
  expect(outside.map((point) => Math.round(point.y))).toEqual([225, 2112, 2112, 225]);
});

test('whoever is inside is so to the last digit of each edge', () => {
  const wrong: string[] = [];
  for (let x = -5.3; x < WIDTH + 10; x += 3.7) {
    const { top, bottom } = verticalBoundsAt(x);
    for (const edge of [top, bottom]) {
      // Offsets of 1e-9 fall in the band of 2 where `inside` computes the edge exactly; at 60 the
      // table alone may decide.
      for (const off of [-60, -2, -1e-9, 0, 1e-9, 2, 60]) {
        const y = edge + off;
        const { left, right } = boundsAt(y);
        const expected = x >= left && x <= right && y >= top && y <= bottom;
        if (inside(x, y) !== expected) wrong.push(`${x}, ${y}`);
      }
    }
  }
  expect(wrong).toEqual([]);
});

test('a point well inside stays the same record, any other is moved inside', () => {
  const safe = { x: 600, y: 600 };
  expect(constrain(safe)).toBe(safe);
  // 270 is less than 275 + 3, so a new record is made, though no clamp changes its coordinates.
  const nearEdge = { x: 600, y: 270 };
  expect(constrain(nearEdge)).toEqual(nearEdge);
  expect(constrain(nearEdge)).not.toBe(nearEdge);
  const strays = [
    { x: -500, y: -500 },
    { x: WIDTH + 1e9, y: HEIGHT },
    { x: 1800, y: 0 },
    { x: Number.NaN, y: 900 },
    { x: 900, y: Number.POSITIVE_INFINITY },
  ];
  for (const stray of strays) {
    const moved = constrain(stray);
    expect(inside(moved.x, moved.y), JSON.stringify(moved)).toBe(true);
  }
});

test('no point counts as well inside that lies too near to an edge', () => {
  const wrong: string[] = [];
  let nearEdges = 0;
  for (let x = 90; x < WIDTH - 90; x += 3.7) {
    const { top, bottom } = verticalBoundsAt(x);
    for (let off = 0; off < 12; off += 0.7) {
      for (const y of [top + off, bottom - off]) {
        // A refusal is allowed even for a good point; only a wrong yes counts.
        if (!isWellInside(x, y)) continue;
        nearEdges++;
        const { left, right } = boundsAt(y);
        if (off < 3 || x < left + 3 || x > right - 3) wrong.push(`${x}, ${y}`);
      }
    }
  }
  expect(wrong).toEqual([]);
  // Without this, a function that always refuses would pass.
  expect(nearEdges).toBeGreaterThan(1000);
});
