/*
 * Drives an AudioEngine on a silent output and checks what it would let a player hear through
 * pauses, sleep, jumps and gestures. Each test starts with a fresh battle, output and engine, and
 * most call unlock before they look at voices or at the master gain. Time has two clocks, the
 * output's and the page's faked timers, and wait moves both together.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { create } from '../battle/state/createBattle';
import type { BattleState } from '../records/battleTypes';
import { Camera } from '../view/camera/camera';
import { AudioEngine } from './audioEngine';
import { type SilentOutput, silentDevice } from './testing/silentOutput';

let battle: BattleState;
let output: SilentOutput;
let engine: AudioEngine;

beforeEach(() => {
  vi.useFakeTimers();
  battle = create(1);
  output = silentDevice();
  engine = makeEngine(null);
});

afterEach(() => vi.useRealTimers());

function makeEngine(volume: string | null): AudioEngine {
  const camera = new Camera(4000, 2000);
  camera.layout({ x: 0, y: 0, w: 1000, h: 500 });
  // The battle is read anew at each call, so a test may change it under a running engine.
  return new AudioEngine(camera, () => battle, { getItem: () => volume, setItem: () => {} });
}

/** Time passes on the page and at the output alike. */
async function wait(seconds: number): Promise<void> {
  // Steps of 10 ms keep the two clocks close, so a timer that reads the output's time during a
  // fade finds it no further than one step ahead.
  for (let i = 0; i < Math.round(seconds * 100); i++) {
    output.play(0.01);
    await vi.advanceTimersByTimeAsync(10);
  }
}

const loudness = () => engine.master?.gain.value ?? 0;
const playing = () => engine.voices.map(({ kind }) => kind);

// Blank text counts as no choice, since Number('') would be 0 and mute the game. Numbers out of
// range are clamped: 7 becomes 1.
test.each([
  [null, 0.3],
  ['', 0.3],
  ['loud', 0.3],
  ['0', 0],
  ['0.8', 0.8],
  ['7', 1],
])('a stored volume of %j gives %d', (stored, volume) => {
  expect(makeEngine(stored).masterVolume).toBe(volume);
});

test('fifteen voices sound at once, each begun 50 ms after the last', async () => {
  await engine.unlock();
  for (let i = 0; i < 40; i++) {
    engine.play('cannon', null, { loop: true });
    output.play(0.02);
  }
  // Requests come 20 ms apart, so every third one clears the 50 ms gap: numbers 0, 3, up to 39
  // make 14 starts and 26 refusals.
  expect(playing()).toHaveLength(14);
  // After a second the earlier starts no longer count against the limit per second. Of the next
  // three requests one takes the fifteenth place and two are dropped, hence 26 + 2 = 28.
  await wait(1);
  for (let i = 0; i < 3; i++) {
    engine.play('cannon', null, { loop: true });
    output.play(0.1);
  }
  expect(playing()).toHaveLength(15);
  expect(engine.stats).toMatchObject({ played: 15, dropped: 28, errors: 0 });
});

test('an output that wakes only with a gesture is asked at each one', async () => {
  output.state = 'suspended';
  const granted: (() => void)[] = [];
  output.resume = () => new Promise((resolve) => granted.push(resolve));
  engine.activate();
  const touched = engine.unlock();
  // One request comes from activate and one from unlock; the first, still pending, must not
  // swallow the second.
  expect(granted).toHaveLength(2);
  output.state = 'running';
  for (const grant of granted) grant();
  await touched;
  expect(engine.audioTimer).toBeDefined();
  expect(loudness()).toBeCloseTo(0.07);
});

test('the war drum goes on while the battle waits for its goals, and nothing else does', async () => {
  engine.activate();
  await engine.unlock();
  engine.play('cannon');
  await wait(0.1);
  await engine.startCue();
  // With the cue playing, a pause retires the other voices and leaves the master up; without it
  // the master would fade out.
  engine.update(true);
  await wait(0.5);
  expect(playing()).toEqual(['startCue']);
  expect(loudness()).toBeCloseTo(0.07);
});

test('the war drum of the next battle is heard also when the last one was left in the middle of its fire', async () => {
  engine.activate();
  await engine.unlock();
  engine.play('cannon', null, { delay: 0.5 });
  engine.sleep();
  engine.activate();
  await engine.startCue();
  expect(playing()).toEqual(['startCue']);
});

test('after a jump in a replay the old moment ends and the new one is heard', async () => {
  engine.activate();
  await engine.unlock();
  const old = engine.play('cannon', null, { loop: true });
  engine.reset();
  await wait(0.2);
  expect(loudness()).toBe(0);
  await wait(0.4);
  expect(old?.ended).toBe(true);
  expect(loudness()).toBeCloseTo(0.07);

  // Whoever presses a key on the slider also wakes the sound, right before or right after the jump.
  const jet = engine.play('jet1970');
  // The unlock that follows at once must not call off the ending of the old jet.
  engine.reset();
  await engine.unlock();
  await wait(0.5);
  expect(jet?.ended).toBe(true);
  expect(loudness()).toBeCloseTo(0.07);
});

test('a pause and a hidden page are silent, and what happened meanwhile is never heard', async () => {
  engine.activate();
  await engine.unlock();
  engine.play('cannon', null, { loop: true });
  engine.update(true);
  await wait(0.3);
  expect([playing(), loudness()]).toEqual([[], 0]);
  battle.eventSequence = 7;
  await wait(0.1);
  // The cursor moves on during the pause, so these events are already behind it when the battle
  // continues.
  expect(engine.cursor).toBe(7);
  engine.update(false);
  await wait(0.3);
  expect(loudness()).toBeCloseTo(0.07);

  engine.sleep();
  // Checked without any wait: sleep takes effect at once, not after a fade.
  expect([output.state, loudness(), engine.audioTimer]).toEqual(['suspended', 0, undefined]);
  await engine.startCue();
  expect(playing()).toEqual([]);
  engine.activate();
  await wait(0.4);
  expect([output.state, loudness()]).toEqual(['running', expect.closeTo(0.07)]);
});

test('a device without an output stays silent, without an error', async () => {
  // The engine already exists here, but it looks for an output no earlier than activate.
  Object.assign(globalThis, { AudioContext: undefined });
  engine.activate();
  await engine.startCue();
  engine.markerCue('danger');
  engine.update(true);
  engine.reset();
  await wait(0.5);
  engine.sleep();
  expect(engine.stats).toMatchObject({ played: 0, errors: 0 });
});
