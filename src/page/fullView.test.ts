/*
 * Checks the fade of the map's annotations at given times.
 */
import { expect, test } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../battle/battleModel';
import { testPage } from '../session/testing/testPage';
import { markerOpacity } from './fullView';

test('annotations stay for three seconds and then fade', () => {
  const page = testPage(M.create(), { markerShownAt: 1000 });
  // 4400 is 400 ms into the fade of 800, hence 0.5.
  expect([1000, 4000, 4400, 4800].map((now) => markerOpacity(page, now))).toEqual([1, 1, 0.5, 0]);
});
