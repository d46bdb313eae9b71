/*
 * Pins down the page's small texts and one fade at their edge values: clock, map annotations,
 * opening countdown and version label.
 */
import { expect, test } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../battle/battleModel';
import type { OpeningProgress } from '../battle/state/battleTypes';
import { markerOpacity } from './fullView';
import { openingLines } from './openingCue';
import { time } from './pageText';
import { testPage } from './testing/testPage';
import { versionLabel } from './wiring/versionLabels';

// Negative time is held at zero, fractions are cut off rather than rounded, and minutes run past
// two digits instead of turning into hours.
test.each([
  [-3, '00:00'],
  [59.9, '00:59'],
  [6000, '100:00'],
])('%f seconds read %s', (seconds, text) => {
  expect(time(seconds)).toBe(text);
});

test('annotations stay for three seconds and then fade', () => {
  const page = testPage(M.create(), { markerShownAt: 1000 });
  // Shown at 1000, the mark is full until 4000, half gone at 4400 and invisible at 4800, so the
  // fade takes 800 ms.
  expect([1000, 4000, 4400, 4800].map((now) => markerOpacity(page, now))).toEqual([1, 1, 0.5, 0]);
});

// 4200 ms reads as 5 seconds because the countdown rounds up. Once the choice is confirmed, only
// the countdown remains.
test.each<[OpeningProgress, string, string]>([
  [
    { remainingMs: 4200, required: 3, submitted: 1 },
    '在屏幕上点击3次',
    '5秒后开战 · 已布置1/3 · 未点击默认地图中心',
  ],
  [{ remainingMs: 5000, required: 3, submitted: 3, selected: true }, '目的地已确认', '5秒后开战'],
])('the countdown of an opening tells what is left to do', (opening, label, detail) => {
  expect(openingLines(testPage(M.create()).state, opening)).toEqual({ label, detail });
});

// The query wins over the v7 in the path, suffixes such as -beta and _rc are dropped, and without
// either source the label ends early.
test.each([
  ['?gameVersion=v153-beta', '/v7/game/', '版本号 0.99 v153'],
  ['', '/v140_rc/offline/game/', '版本号 0.99 v140'],
  ['', '/offline/game/', '版本号 0.99'],
])('the version comes from %s%s', (search, pathname, label) => {
  expect(versionLabel({ search, pathname })).toBe(label);
});
