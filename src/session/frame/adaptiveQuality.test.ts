/*
 * Checks the stutter warning and the resolution scaling with hand-picked page times and a
 * telemetry value that each test changes between calls, so no real frames are needed.
 */
import { expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import type { BattlePage } from '../../page/pageState';
import { fakeDocument, type TestPage, testPage } from '../testing/testPage';
import { adaptResolution, warnOfStutter } from './adaptiveQuality';

function pageWith(value: object): TestPage {
  const page = testPage(M.create(), {
    telemetry: { value } as unknown as BattlePage['telemetry'],
    scene: { resolutionScale: 1 } as BattlePage['scene'],
    performanceControls: { setPerformanceWarning() {} } as unknown as BattlePage['performanceControls'],
  });
  page.camera.focus({ x: 1500, y: 1000, projection: 'perspective' }, 4);
  return page;
}

test('a page that stutters for two seconds says so, once', () => {
  const notices = fakeDocument()('battleNotices').children;
  const value = { fps: 20, p95: 10, gpuMs: null as number | null };
  const page = pageWith(value);
  page.state.phase = 'running';
  const shown = (now: number) => {
    warnOfStutter(page, now);
    return notices.length;
  };
  expect([1000, 2999].map(shown)).toEqual([0, 0]);
  // A smooth second between two slow ones starts the count again.
  value.fps = 60;
  shown(3000);
  value.fps = 20;
  // The count starts again at 4000, so 5999 is 1999 ms in, one short of the 2000 needed.
  expect([4000, 5999].map(shown)).toEqual([0, 0]);
  // A battle that stands still needs no more than a few frames.
  page.paused = true;
  expect([6000, 9000].map(shown)).toEqual([0, 0]);
  page.paused = false;
  // Counted from 10,000, the warning comes at 12,000; at 15,000 it has already been issued.
  expect([10_000, 12_000, 15_000].map(shown)).toEqual([0, 1, 1]);
  vi.unstubAllGlobals();
});

test('the 3D view is drawn coarser while it costs too much, and finer again after six calm seconds', () => {
  const value = { gpuMs: 22 };
  const page = pageWith(value);
  const scaleAt = (now: number) => {
    adaptResolution(page, now);
    return page.scene?.resolutionScale;
  };
  // 22 is above the limit of 21. The call at 6000 is too soon after the change at 4000, 7001 is
  // just past the 3000 ms, and 0.9 is the floor.
  expect([4000, 6000, 7001, 11_000].map(scaleAt)).toEqual([0.95, 0.95, 0.9, 0.9]);
  value.gpuMs = 5;
  // Calm counts from 15,000, and exactly 6000 ms is not yet enough.
  expect([15_000, 21_000].map(scaleAt)).toEqual([0.9, 0.9]);
  expect(scaleAt(21_001)).toBeCloseTo(0.95);
  // A pointer held down prevents sharpening, however long the calm lasts.
  page.pointers.set(1, { x: 0, y: 0 } as never);
  expect(scaleAt(40_000)).toBeCloseTo(0.95);
});
