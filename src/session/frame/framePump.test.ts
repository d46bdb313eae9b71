/*
 * Drives the pump by hand: scheduled callbacks pile up in `frames` and `timers`, and each test
 * runs them by index in the order it needs. Time and visibility change only through `world`.
 * Because `caf` and `clear` do nothing here, a dropped callback can still be run, and only the
 * pump's token keeps it from counting.
 */
import { expect, test, vi } from 'vitest';
import { FramePump } from './framePump';

/** A browser whose frames and timers come only when the test lets them. Cancelled ones come all the same. */
function pumpWith(frame: () => boolean | undefined) {
  const frames: (() => void)[] = [];
  const timers: { run: () => void; ms: number }[] = [];
  const world = { now: 1000, hidden: false };
  const onError = vi.fn();
  const pump = new FramePump(frame, {
    hidden: () => world.hidden,
    clock: () => world.now,
    raf: (run) => frames.push(run),
    caf: () => {},
    timer: (run, ms) => timers.push({ run, ms }),
    clear: () => {},
    onError,
  });
  return { pump, frames, timers, world, onError };
}

test('a frame comes once, from the browser or from the timer', () => {
  const frame = vi.fn(() => true);
  const { pump, frames, timers, world } = pumpWith(frame);
  pump.wake();
  expect(timers[0].ms).toBe(40);
  frames[0]();
  // Belongs to the schedule that `frames[0]` has already used up, so its number is old and it does
  // nothing.
  timers[0].run();
  expect(frame).toHaveBeenCalledTimes(1);

  timers[1].run();
  frames[1]();
  expect(frame).toHaveBeenCalledTimes(2);
  expect(pump.stats.fallbacks).toBe(1);

  pump.stop();
  // 35 of the 40 ms have passed since the last frame; the remaining 5 are raised to the shortest
  // wait of 8.
  world.now += 35;
  pump.wake();
  expect(timers.at(-1)?.ms).toBe(8);
});

test('a page on which nothing moves is only looked at now and then, until something wakes it', () => {
  const { pump, frames, timers } = pumpWith(() => false);
  pump.wake();
  pump.wake();
  expect(frames).toHaveLength(1);
  frames[0]();
  expect([frames.length, timers.at(-1)?.ms]).toEqual([1, 250]);
  // An idle poll is replaced at once, whereas the second `wake` above found an active schedule and
  // added nothing.
  pump.wake();
  expect([frames.length, timers.at(-1)?.ms]).toEqual([2, 40]);
});

test('a hidden page gets no frame, and starts again only when it is woken', () => {
  const { pump, frames, timers, world } = pumpWith(() => true);
  pump.wake();
  frames[0]();
  world.hidden = true;
  // The hidden page is noticed before the frame is counted, so the statistics stay as they were.
  frames[1]();
  expect(timers).toHaveLength(2);
  expect(pump.stats).toMatchObject({ frames: 1, lastFrame: 1000 });
  world.hidden = false;
  world.now += 10_000;
  pump.wake();
  frames[2]();
  expect(pump.stats).toMatchObject({ frames: 2, maxGap: 10_000 });
});

test('a failing frame is reported once and does not end the loop', () => {
  const failure = new Error('broken');
  const { pump, frames, onError } = pumpWith(() => {
    throw failure;
  });
  pump.wake();
  for (let i = 0; i < 3; i++) frames[i]();
  expect(onError).toHaveBeenCalledTimes(1);
  expect(pump.stats.errors).toBe(3);
  // One request from `wake` and one after each of the three failures.
  expect(frames).toHaveLength(4);
});
