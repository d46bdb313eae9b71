/*
 * Tests the meter on a clock that moves only through `world.now`. One test closes windows with
 * `record`, the other sends frames to a fake graphics card whose answers come when the test
 * supplies them.
 */
import { expect, test } from 'vitest';
import { Telemetry } from './telemetry';

function meter() {
  const world = { now: 0 };
  return { world, telemetry: new Telemetry(() => world.now) };
}

test('a window closes after a second, with rate, mean and the slow frames', () => {
  const { world, telemetry } = meter();
  for (let i = 0; i < 3; i++) telemetry.rendered();
  world.now = 999;
  expect(telemetry.record(4)).toBe(false);
  world.now = 1200;
  expect(telemetry.record(8)).toBe(true);
  // 3 frames in 1200 ms are 2.5 a second, rounded to 3; of two sorted times the 95% place is index
  // 1, hence 8.
  expect(telemetry.value).toEqual({ fps: 3, cpuMs: 6, p95: 8, gpuMs: null });

  for (let ms = 1; ms <= 300; ms++) telemetry.record(ms);
  world.now = 2200;
  telemetry.record(0);
  // Of the last 240 times, 0 and 62 to 300, the 229th from below.
  expect(telemetry.value).toMatchObject({ fps: 0, p95: 289 });
});

test('the graphics card is asked four times a second, and answers later', () => {
  const { world, telemetry } = meter();
  const card = fakeCard();
  const draw = () => {
    telemetry.beginGPU(card.renderer);
    telemetry.endGPU();
    world.now += 250;
  };
  draw();
  expect(telemetry.value.gpuMs).toBeNull();
  // The card answers in nanoseconds: 12,000,000 are 12 ms.
  card.answers.push(12_000_000);
  draw();
  expect(telemetry.value.gpuMs).toBe(12);
  // Only 150 ms after the last question, so this frame asks nothing.
  world.now -= 100;
  draw();
  expect(card.asked).toBe(2);
  for (let i = 0; i < 6; i++) draw();
  // Four are on their way: no more until one has come back.
  expect(card.asked).toBe(5);
  // Clears the value even though no answer is waiting.
  card.disjoint = true;
  draw();
  expect(telemetry.value.gpuMs).toBeNull();
});

/** A context that knows only the timer; answers come in the order of the questions. */
function fakeCard() {
  const answers: number[] = [];
  const card = { answers, asked: 0, disjoint: false, renderer: { getContext: () => context } };
  const context = {
    QUERY_RESULT: 1,
    QUERY_RESULT_AVAILABLE: 2,
    getExtension: () => ({ TIME_ELAPSED_EXT: 3, GPU_DISJOINT_EXT: 4 }),
    isContextLost: () => false,
    getParameter: () => card.disjoint,
    // Reading a result uses it up, so each pushed number answers one query.
    getQueryParameter: (_query: object, what: number) => (what === 2 ? answers.length > 0 : answers.shift()),
    createQuery: () => {
      card.asked++;
      return {};
    },
    beginQuery: () => {},
    endQuery: () => {},
    deleteQuery: () => {},
  };
  return card;
}
