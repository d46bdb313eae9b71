/*
 * Runs the gusts on a made-up clock and checks when they show, what stops them and where they
 * drift. Each test gets new gusts, while the lens and the motion preference are shared; the
 * preference is set back before each test. watch() plays a stretch of time and gives the moments
 * at which visibility flips, so from a hidden start the even entries are beginnings and the odd
 * ones ends.
 */
import { PerspectiveCamera, Scene } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { Cinematic } from './particleGusts';

const lens = new PerspectiveCamera(40, 1.5);
const preference = { matches: false };
let gusts: Cinematic;

beforeEach(() => {
  preference.matches = false;
  vi.stubGlobal('OrvaneRiVoRenderOptions', { effects: true });
  // The layers paint their textures when they are built; this canvas offers no context to paint
  // on.
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => null }) });
  gusts = new Cinematic(new Scene(), preference);
});

/** The times at which gusts begin and end. */
function watch(from: number, to: number): number[] {
  const changes: number[] = [];
  let visible = gusts.effects.visible;
  for (let time = from; time < to; time += 0.05) {
    gusts.update(time, lens);
    if (gusts.effects.visible !== visible) changes.push(time);
    visible = gusts.effects.visible;
  }
  return changes;
}

test('the first gust comes after 12 seconds, the others 15 to 30 seconds apart, each for 1 to 3', () => {
  const changes = watch(0, 300);
  expect(changes[0]).toBeCloseTo(12);
  expect(changes.length).toBeGreaterThan(20);
  for (let i = 0; i + 2 < changes.length; i += 2) {
    // The limits are a little wider than the rule, as changes are only seen in steps of 0.05.
    expect(changes[i + 1] - changes[i]).toBeGreaterThan(0.95);
    expect(changes[i + 1] - changes[i]).toBeLessThan(3.1);
    expect(changes[i + 2] - changes[i]).toBeGreaterThan(14.9);
    expect(changes[i + 2] - changes[i]).toBeLessThan(30.1);
  }
});

test('another battle begins its own count, and time that went back ends a gust', () => {
  watch(0, 12.5);
  // The gust began at 12 and lasts at least a second, so it still runs here. Time 3 gives it a
  // negative age, which ends it.
  gusts.update(3, lens);
  expect(gusts.effects.visible).toBe(false);
  // The next gust was set at least 15 seconds after the first, so 12 brings none until the reset.
  expect(watch(3, 14)).toEqual([]);
  gusts.reset();
  expect(watch(0, 12.5)).toHaveLength(1);
});

test('a scripted camera holds gusts back until it is done; then one comes at its full strength', () => {
  gusts.automated = true;
  expect(watch(0, 40)).toEqual([]);
  gusts.automated = false;
  // The gust due at 12 was never started, so it is still due and begins now, at age 0.
  gusts.update(40, lens);
  expect(gusts.effects.visible).toBe(true);
  for (const { mesh, opacity } of gusts.layers) expect(mesh.material.opacity).toBe(opacity);
  gusts.automated = true;
  gusts.update(40.1, lens);
  expect(gusts.effects.visible).toBe(false);
});

test('who wants little motion gets no gust, and what is switched off draws nothing', () => {
  preference.matches = true;
  expect(watch(0, 40)).toEqual([]);
  preference.matches = false;
  Object.assign(globalThis.OrvaneRiVoRenderOptions ?? {}, { sparks: false, blackSmoke: false });
  gusts.update(40, lens);
  // The gust itself runs; only its layers are empty.
  expect(gusts.effects.visible).toBe(true);
  expect(gusts.layers.map(({ mesh }) => mesh.count)).toEqual([0, 0, 0]);
});

test('particles drift against the movement of the view', () => {
  watch(0, 12.1);
  for (let i = 1; i < 40; i++) {
    // The lens isn't turned, so this is a move to the right in the picture. Each update takes the
    // drift 0.16 of the way to the left, which 39 steps nearly complete.
    lens.position.x += 10;
    gusts.update(12.1 + i * 0.02, lens);
  }
  expect(gusts.flow.x).toBeLessThan(-0.99);
});
