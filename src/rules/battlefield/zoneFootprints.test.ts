/*
 * Pins down the geometry of zones with worked numbers: the shape and area of an irregular outline,
 * how long its record is reused, and which points and segments count as outside.
 */
import { describe, expect, test } from 'vitest';
import { contains, footprint, radiusAt, segmentClear, type Zone } from './zoneFootprints';

const zone: Zone = { id: 'abc', x: 1000, y: 1000, radius: 100 };
const circle: Zone = { x: 0, y: 0, radius: 50 };

describe('the footprint of a zone', () => {
  test('has the shape of its name and the area of its circle', () => {
    const { radii, maxRadius } = footprint(zone);
    expect(maxRadius).toBeCloseTo(119.38, 2);
    expect(Math.min(...radii)).toBeCloseTo(80.54, 2);
    // Neighbouring radii r and s span a triangle of area r * s * sin(2π / 32) / 2; the 32
    // triangles must add up to the circle's area.
    const slice = Math.sin((2 * Math.PI) / 32) / 2;
    const area = radii.reduce((sum, radius, i) => sum + radius * radii[(i + 1) % 32] * slice, 0);
    expect(area).toBeCloseTo(Math.PI * 100 ** 2, 6);
    // Half a step below angle 0 lies midway between the last corner and the first, so this covers
    // both negative angles and the wrap round the list.
    expect(radiusAt(footprint(zone), -Math.PI / 32)).toBeCloseTo((radii[31] + radii[0]) / 2, 9);
  });

  test('is the same record for each size until the zone moves', () => {
    const moving = { ...zone };
    const small = footprint(moving);
    const large = footprint(moving, 2);
    expect(footprint(moving)).toBe(small);
    expect(footprint(moving, 2)).toBe(large);
    moving.x += 1;
    // The new place forces a new record, but the id alone sets the phase, so the radii stay equal.
    expect(footprint(moving)).not.toBe(small);
    expect(footprint(moving)).toMatchObject({ x: 1001, radii: small.radii });
  });

  test('of a nameless zone follows from its kind and place', () => {
    const nameless = { kind: 'rocket', x: 3, y: 4, radius: 10 };
    expect(footprint(nameless).radii).toEqual(footprint({ ...nameless, id: 'rocket:3:4' }).radii);
  });
});

test('a point on the outline is outside, and so is one in an exclusion', () => {
  expect(contains(circle, { x: 49, y: 0 })).toBe(true);
  expect(contains(circle, { x: 50, y: 0 })).toBe(false);
  // The comparison is strict: 50 < 50 fails, while 50 < 50 + 4 holds.
  expect(contains(circle, { x: 50, y: 0 }, 4)).toBe(true);
  const holed = { ...footprint(zone), exclusions: [{ x: 1000, y: 1000, radius: 20 }] };
  // An exclusion includes its own edge, so 20 from its middle is still cut out and 21 is not.
  expect(contains(holed, { x: 1020, y: 1000 })).toBe(false);
  expect(contains(holed, { x: 1021, y: 1000 })).toBe(true);
});

test.each([
  ['past a circle', circle, { x: -100, y: 50 }, { x: 100, y: 50 }, 0, true],
  ['past it, but within the pad', circle, { x: -100, y: 50 }, { x: 100, y: 50 }, 1, false],
  ['that ends before the circle', circle, { x: -100, y: 0 }, { x: -50, y: 0 }, 0, true],
  ['through an outline', footprint(zone), { x: 0, y: 1000 }, { x: 4000, y: 1000 }, 0, false],
  [
    'within the reach of an outline, but past it',
    footprint(zone),
    { x: 900, y: 882 },
    { x: 1100, y: 882 },
    0,
    true,
  ],
  ['of no length inside an outline', footprint(zone), { x: 1000, y: 1000 }, { x: 1000, y: 1000 }, 0, false],
])('a segment %s', (_, area, a, b, pad, clear) => {
  expect(segmentClear(a, b, area, pad)).toBe(clear);
});
