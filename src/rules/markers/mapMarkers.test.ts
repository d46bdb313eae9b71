/*
 * Exercises the marker functions through `markersModule` on a map of 4000 by 2000. Three base
 * markers, an arrow to the right, a front downwards and a target without an end, are spread into
 * variants that differ in the field under test. Checking, drawing, picking and dragging are
 * covered in turn, and one dragged marker goes back through `validate`.
 */
import { expect, test } from 'vitest';
import type { MapMarker } from './mapMarkers';
import { markersModule } from './markersModule';

/**
 * Taken off the object, so these functions have to work without `this`.
 */
const { validate, shape, triangles, atLimit, hit, transform } = markersModule;
const WIDTH = 4000;
const HEIGHT = 2000;
const arrow: MapMarker = {
  markerId: 'a-1',
  kind: 'arrow',
  x: 1000,
  y: 1000,
  color: 'red',
  endX: 2000,
  endY: 1000,
};
const front: MapMarker = { ...arrow, kind: 'front', endX: 1000, endY: 1600 };
const target: MapMarker = { markerId: 'a-1', kind: 'target', x: 1000, y: 1000, color: 'red' };
const probe: MapMarker = { ...target, kind: 'probe' };

// Most rows spoil one field of a valid marker. 'constructor' and 'toString' are names that plain
// objects inherit, so a lookup that isn't limited to own keys would accept them.
test.each<[Record<string, unknown>, string]>([
  [{ ...arrow, kind: 'constructor' }, 'Invalid map marker'],
  [{ ...arrow, markerId: 'a.1' }, 'Invalid map marker'],
  [{ ...arrow, markerId: 'a'.repeat(65) }, 'Invalid map marker'],
  [{ ...arrow, x: '5' }, 'Invalid map marker point'],
  [{ ...arrow, y: HEIGHT + 0.1 }, 'Invalid map marker point'],
  [{ ...arrow, color: 'Red' }, 'Invalid map marker color'],
  [{ ...arrow, color: 'toString' }, 'Invalid map marker color'],
  [{ ...arrow, angle: 1 }, 'Invalid map marker angle'],
  [{ ...target, angle: null }, 'Invalid map marker angle'],
  [{ ...arrow, endX: undefined }, 'Invalid map marker end'],
  [{ ...arrow, endX: 1000.5 }, 'Map marker needs a direction'],
])('a marker is refused: %j', (marker, message) => {
  // An Error object compares the whole message. A plain text would match a part of it, and
  // 'Invalid map marker' is the beginning of several others.
  expect(() => validate(marker, WIDTH, HEIGHT)).toThrow(new Error(message));
});

test('a valid marker keeps its own fields only', () => {
  expect(() => validate(null, WIDTH, HEIGHT)).toThrow('Invalid map marker');
  expect(validate({ ...arrow, player: 'me', type: 'battle.ping-map' }, WIDTH, HEIGHT)).toEqual(arrow);
  expect(validate({ ...probe, x: WIDTH, endX: 1, endY: 1 }, WIDTH, HEIGHT)).toEqual({ ...probe, x: WIDTH });
  expect(validate({ ...target, angle: Math.PI }, WIDTH, HEIGHT).angle).toBe(Math.PI);
  // An angle beyond π comes back by a full turn: 4 becomes about -2.28.
  expect(validate({ ...target, angle: 4 }, WIDTH, HEIGHT).angle).toBeCloseTo(4 - 2 * Math.PI, 12);
});

test('an arrow has a head and a body of pieces, and a short stroke is drawn at full length', () => {
  const long = shape(arrow, WIDTH, HEIGHT);
  expect(long).toMatchObject({ length: 1000, width: 360 });
  expect(long?.polygons).toHaveLength(12);
  expect(long?.polygons.at(-1)?.[1]).toEqual({ x: 2000, y: 1000 });
  const short = shape({ ...arrow, endX: 1200 }, WIDTH, HEIGHT);
  // The stroke asks for 200 but is drawn 500 long, so its last piece begins at 1375, beyond the
  // requested end at 1200.
  expect(short?.length).toBe(500);
  expect(short?.polygons).toHaveLength(6);
  expect(short?.polygons.at(-1)?.[0]?.x).toBe(1375);
});

// The middle is at y = 1000. A distance of 300 gives a bow of 45 and 150 gives half of that; a
// negative bow goes towards smaller y.
test.each([
  [1000, 0],
  [700, -45],
  [1300, 45],
  [1150, 22.5],
])('an arrow through y = %d bows by %d, away from the middle of the map', (y, bow) => {
  // Corner 1 of the last piece is the tip, so the middle between corners 0 and 2 is where the head
  // joins the body.
  const neck = shape({ ...arrow, y, endY: y }, WIDTH, HEIGHT)?.polygons.at(-1) ?? [];
  const center = ((neck[0]?.y ?? 0) + (neck[2]?.y ?? 0)) / 2 - y;
  // The bow follows a sine along the stroke, and the head begins at 0.83 of it: a bow of 45 leaves
  // about 22.9 there.
  expect(center).toBeCloseTo(bow * Math.sin(Math.PI * 0.83), 9);
});

test.each([
  [undefined, 1],
  [0, 1],
  [1, -1],
])('the teeth of a front of team %s point at the enemy', (team, side) => {
  const polygons = shape({ ...front, team }, WIDTH, HEIGHT)?.polygons ?? [];
  expect(polygons).toHaveLength(8 + 4);
  // Multiplying by `side` mirrors team 1, so one expected value serves both directions.
  expect(polygons[1]?.map((point) => Math.round(point.x - 1000) * side)[1]).toBe(60);
});

test('a marker is picked where it is drawn', () => {
  expect(shape(probe, WIDTH, HEIGHT)).toBeNull();
  // A probe has no shape, so it can't be picked even at its own point.
  expect(hit(probe, 1000, 1000, WIDTH, HEIGHT)).toBe(false);
  expect(hit(target, 1120, 1000, WIDTH, HEIGHT)).toBe(true);
  expect(hit(target, 1120.5, 1000, WIDTH, HEIGHT)).toBe(false);
  expect(hit(arrow, 1500, 1047, WIDTH, HEIGHT)).toBe(true);
  expect(hit(arrow, 1500, 1049, WIDTH, HEIGHT)).toBe(false);
  // 100 off the line still hits here, because the head is wider than the body tested above.
  expect(hit(arrow, 1850, 1100, WIDTH, HEIGHT)).toBe(true);
});

test('large triangles are cut until they can follow the ground', () => {
  const polygons = [
    [
      { x: 0, y: 0 },
      { x: 300, y: 0 },
      { x: 0, y: 10 },
    ],
  ];
  const packed = triangles({ polygons }, (x) => x);
  expect(packed).toHaveLength(16 * 9);
  // Each corner is x, negated y and the ground height plus 6; the ground here equals x. The long
  // side of 300 is cut into four, hence 75 and 81, and 4 × 4 gives the 16 triangles. `toEqual`
  // tells -0 from 0, so the negated zero has to be written out.
  expect([...packed.slice(0, 9)]).toEqual([0, -0, 6, 75, -0, 81, 0, -2.5, 6]);
});

test('a turned marker keeps its anchor, its least length and the map', () => {
  const turn = (marker: MapMarker, x: number, y: number) =>
    transform(marker, 'rotate', marker, { x, y }, WIDTH, HEIGHT);
  expect(turn(target, 1000, 1500).angle).toBe(Math.PI / 2);
  expect(turn(arrow, 1050, 1000)).toEqual({ ...arrow, endX: 1500 });
  // The least length of 500 to the left of 400 would end at -100, off the map, so the arrow stays
  // as it was.
  expect(turn({ ...arrow, x: 400 }, 350, 1000)).toEqual({ ...arrow, x: 400 });
});

test('a moved marker stops at the edge, also when the sum is rounded past it', () => {
  const edge = { ...front, x: WIDTH - 200, endX: WIDTH - 10 };
  const drag = (marker: MapMarker, width: number) =>
    transform(marker, 'move', { x: 0, y: 0 }, { x: 1e4, y: 0 }, width, HEIGHT);
  // The end is 10 from the edge, so both points move by 10 and the stroke keeps its length.
  expect(drag(edge, WIDTH)).toEqual({ ...edge, x: WIDTH - 190, endX: WIDTH });
  const width = 4531.044912600183;
  const rounded = drag({ ...target, x: 339.0197735299457 }, width);
  // With these fractions, x plus its way to the edge may round to just above the width, which
  // `validate` would refuse.
  expect(validate(rounded, width, HEIGHT).x).toBe(width);
});

// Three probes reach the limit and two don't; the count goes by player and kind together.
test('a player has a few markers of each kind', () => {
  const three = [1, 2, 3].map(() => ({ ...probe, player: 'me' }));
  expect(atLimit(three, 'me', 'probe')).toBe(true);
  expect(atLimit(three, 'you', 'probe')).toBe(false);
  expect(atLimit(three, 'me', 'danger')).toBe(false);
  expect(atLimit(three.slice(1), 'me', 'probe')).toBe(false);
});
