/*
 * Checks both wordings of the countdown; seconds are rounded up, so 4200 ms reads as 5 and 5000 ms
 * stays 5, and a confirmed destination drops the count of taps.
 */
import { expect, test } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../battle/battleModel';
import type { OpeningProgress } from '../records/battleTypes';
import { openingLines } from './openingCue';

test.each<[OpeningProgress, string, string]>([
  [
    { remainingMs: 4200, required: 3, submitted: 1 },
    '在屏幕上点击3次',
    '5秒后开战 · 已布置1/3 · 未点击默认地图中心',
  ],
  [{ remainingMs: 5000, required: 3, submitted: 3, selected: true }, '目的地已确认', '5秒后开战'],
])('the countdown of an opening tells what is left to do', (opening, label, detail) => {
  expect(openingLines(M.create(), opening)).toEqual({ label, detail });
});
