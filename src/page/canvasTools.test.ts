/*
 * Checks that only hash colours with alpha digits are rewritten: 8 doubles to 88, which is
 * 136/255. Others come back unchanged.
 */
import { expect, test } from 'vitest';
import { canvasColor } from './canvasTools';

test.each([
  ['#0f08', 'rgba(0,255,0,0.5333333333333333)'],
  ['#ffffff99', 'rgba(255,255,255,0.6)'],
  ['#FFFFFFFF', 'rgba(255,255,255,1)'],
  ['#ffffff', '#ffffff'],
  ['#fff', '#fff'],
  ['red', 'red'],
  [12, 12],
])('%s is written as %s', (value, written) => {
  expect(canvasColor(value)).toBe(written);
});
