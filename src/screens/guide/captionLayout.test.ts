/*
 * Checks where captions land around controls: the preferred side, a crowded row by the lower edge,
 * and the controls that are ignored or skipped.
 */
import { expect, test } from 'vitest';
import { placeCaptions, type Rect } from './captionLayout';

const SIZE = 82;
const AREA = { width: 1000, height: 600 };
const CARD = { x: 400, y: 200, width: 200, height: 200 };
const control = (x: number, y: number, solid = true) => ({ box: { x, y, width: 40, height: 40 }, solid });
/**
 * Sides that merely meet do not count as touching.
 */
const touch = (a: Rect, b: Rect) =>
  a.x < b.x + b.width && a.x + a.width > b.x && a.y < b.y + b.height && a.y + a.height > b.y;

test('a caption stands to the right of its control where there is room', () => {
  // x is 100 + 40 + 4, y is 320 - 41. Left and below are just as near at 65 pixels; the right side
  // wins because it is tried first.
  expect(placeCaptions([control(100, 300)], CARD, AREA, SIZE)).toEqual([
    { x: 144, y: 279, width: SIZE, height: SIZE },
  ]);
});

test('captions of a row of controls cover neither each other nor a control nor the card', () => {
  // The controls end at 580 of 600, so no caption fits below them, and the first four are only 5
  // pixels apart.
  const controls = [100, 145, 190, 235, 360, 620].map((x) => control(x, 540));
  const places = placeCaptions(controls, CARD, AREA, SIZE).map((place) => ({
    ...place,
    width: SIZE,
    height: SIZE,
  }));
  const things = [CARD, ...controls.map(({ box }) => box), ...places] as Rect[];
  for (const place of places as Rect[]) {
    expect(things.filter((thing) => thing !== place && touch(place, thing))).toEqual([]);
    // A control without a place would have no `y`, and the NaN fails here.
    expect(place.y + SIZE).toBeLessThanOrEqual(AREA.height);
  }
});

test('what takes no room may be covered, and what lies outside gets no caption', () => {
  const beside = control(160, 300, false);
  // The first caption spans 144 to 226 and so covers `beside`, which is not solid. The last
  // control has its middle at 1120, beyond the width of 1000.
  const [first, , outside] = placeCaptions([control(100, 300), beside, control(1100, 300)], CARD, AREA, SIZE);
  expect(first?.x).toBe(144);
  expect(outside).toBeNull();
});
