/*
 * Checks emblem images as text. markup decodes the data address back into SVG, and the tests then
 * count the decoration layers, compare their places and look for the view box and the ground
 * shadow. Nothing is rendered.
 */
import { expect, test } from 'vitest';
import { decorations } from '../career/careerTables';
import { emblem } from './emblem';

/**
 * The bodies never open a group this way: the mirrored wing uses a matrix, and plates move a
 * polygon.
 */
const LAYER = '<g transform="translate(';
const GROUND = 'url(#shadow)';

function markup(...request: Parameters<typeof emblem>): string {
  const [head, text] = emblem(...request).split(/,(.*)/s);
  expect(head).toBe('data:image/svg+xml');
  return decodeURIComponent(text);
}

// 'constructor' is a name that plain objects inherit; like the unknown 'medal-back-9', it must not
// count as a decoration.
test.each([
  ['rank', {}, '0 -8 240 140', 0],
  ['rank', { left: 'rank-left-0', right: 'rank-right-2' }, '0 -8 240 140', 2],
  ['medal', {}, '76 8 88 114', 0],
  ['medal', { back: 'medal-back-1' }, '54 -8 132 142', 1],
  ['medal', { back: 'medal-back-9', top: 'constructor' }, '76 8 88 114', 0],
  ['coins', {}, '76 8 88 114', 0],
] as const)('a %s emblem with %o has the room that its layers need', (picture, worn, viewBox, layers) => {
  const text = markup(picture, 4, worn);
  expect(text).toContain(`viewBox="${viewBox}"`);
  expect(text.split(LAYER).length - 1).toBe(layers);
  expect(text.includes(GROUND)).toBe(picture !== 'rank');
});

test('what is worn in front lies over the emblem, everything else behind it', () => {
  const text = markup('medal', 2, { front: 'medal-front-0', back: 'medal-back-0' });
  const body = text.indexOf('>III<');
  expect(text.indexOf(LAYER)).toBeLessThan(body);
  expect(text.lastIndexOf(LAYER)).toBeGreaterThan(body);
});

test('no two decorations look the same on their emblem', () => {
  const looks = Object.entries(decorations).map(([id, [kind, , , direction]]) => {
    return markup(kind, 0, { [direction]: id });
  });
  // Equal markup falls together in the set, so two decorations that look alike bring the size
  // below 36.
  expect(new Set(looks).size).toBe(36);
});
