/*
 * Checks the drawing of units by what ends up in the batches: how many instances are written, when
 * they are written anew, and what is freed. Each test starts with an empty match, units without a
 * visible page and a camera on the middle of the field. The tests change the battle state
 * directly, call `update`, and then count instances or look at the list of effects.
 */
import type { MeshBasicMaterial } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { emit } from '../../battle/events/eventLog';
import { openedMatch, playUntil } from '../../battle/testing/playedMatch';
import { emptyMatch, field } from '../../battle/testing/smallMatch';
import type { BattleEvents } from '../../records/battleEvents';
import type { BattleState } from '../../records/battleTypes';
import { Camera } from '../../view/camera/camera';
import { heldBy } from '../testing/releases';
import { choose, unseenUnits, written } from '../testing/unseenUnits';
import { Units } from './units';

const seen = () => true;
/**
 * Tests place actors, blasts and the camera around this point, so that they are in view unless
 * moved away on purpose.
 */
const MIDDLE = { x: 2265, y: 1170 };

let s: BattleState;
let units: Units;
let camera: Camera;

beforeEach(() => {
  s = emptyMatch();
  units = unseenUnits();
  camera = new Camera(units.T.WIDTH, units.T.HEIGHT);
  camera.surface = units.T;
  camera.layout({ x: 0, y: 0, w: 1280, h: 800 });
  camera.focus({ ...MIDDLE, yaw: 0, pitch: 40, projection: 'perspective' }, 6);
});

/**
 * Logs an impact with only a kind and a place; the cast hides that the other fields are absent.
 * `x` tells blasts apart when many are logged.
 */
function hit(kind: BattleEvents['impact']['kind'], x = MIDDLE.x): void {
  emit(s, 'impact', { kind, position: { x, y: MIDDLE.y } } as BattleEvents['impact']);
}

test('a whole fight keeps no more than it shows', () => {
  s = openedMatch({ seed: 1, own: 'china', enemy: 'usa', formations: 2 });
  // Seen from straight above and far off, so that the plates of all living actors can be counted
  // below.
  camera.focus({ ...MIDDLE, pitch: 90, projection: 'perspective' }, 0.6);
  for (let time = 20; time <= 100 && s.phase === 'running'; time += 20) {
    playUntil(s, time);
    units.update(s, seen, camera);
    // A matrix takes 16 numbers, and only the first `count` matrices are in use; what lies behind
    // them is not checked.
    for (const { matrices, count } of units.batches.values()) {
      expect(matrices.subarray(0, 16 * count).every(Number.isFinite)).toBe(true);
    }
  }
  const living = [s.units, s.enemies, s.supportUnits, s.autonomous, s.scouts].flat().filter((a) => a.alive);
  // Research that is travelling or building has a plate too, so it joins the count.
  const atWork = s.research.filter(({ status }) => status === 'travelling' || status === 'building');
  expect(written(units).sidePlate).toBe(living.length + atWork.length);
  expect(Object.keys(written(units)).length).toBeLessThan(80);
  // The limits are 48 for one group of blasts and 24 for the other, as the test of many blasts
  // shows.
  expect(units.effectEvents.length).toBeLessThanOrEqual(48 + 24);
  expect(units.lowFireTimes.size).toBeLessThan(living.length);
});

test('the player’s side is always drawn, the other where it is seen, and nobody out of view', () => {
  field(s, 0);
  field(s, 1);
  // Far to the side of the camera's view: this one must be missing even though it is on the
  // player's own side.
  field(s, 0, { x: 300 });
  const plates = (observed: () => boolean) => {
    // Only the observer differs between the two calls, so the update is forced to write anew.
    units.lastUpdate = null;
    units.update(s, observed, camera);
    return written(units).sidePlate;
  };
  expect(plates(() => false)).toBe(1);
  expect(plates(seen)).toBe(2);
});

test('nothing is written anew before something has changed', () => {
  // Only the `performance` clock is faked; battle time is moved by hand through `s.elapsed`.
  vi.useFakeTimers({ toFake: ['performance'] });
  const flash = { id: 'formation_1', duration: 900, until: 0 };
  units = new Units(units.scene, units.T, () => flash);
  field(s, 1);
  // Serves as the probe: an update that writes anew has to ask whether the enemy placed above is
  // observed, and one that is skipped does not ask.
  const looks = vi.fn(seen);
  const isWrittenAnew = () => {
    looks.mockClear();
    units.update(s, looks, camera);
    return looks.mock.calls.length > 0;
  };
  // The order matters, since each change stays in force for those after it: the shine must begin
  // before it can fade, and the battle must be computed elsewhere before the clock alone moves
  // anything.
  const changes: Record<string, () => void> = {
    time: () => (s.elapsed += 0.05),
    selection: () => (s.selectedFormation = 'formation_1'),
    options: () => choose({ smoke: false }),
    view: () => camera.rotate(1),
    'a list': () => (s.enemies = [...s.enemies]),
    'the shine of a chosen regiment': () => (flash.until = performance.now() + 900),
    'its fading': () => vi.advanceTimersByTime(50),
    'its end': () => vi.advanceTimersByTime(900),
    'a battle elsewhere': () => Object.assign(s, { network: { player: 'me' } }),
    'its motion between two frames': () => vi.advanceTimersByTime(50),
    'a pause': () => (units.paused = true),
  };
  expect(isWrittenAnew()).toBe(true);
  for (const [name, change] of Object.entries(changes)) {
    // A second update without a change proves that the one before has taken in everything.
    expect(isWrittenAnew(), `before ${name}`).toBe(false);
    change();
    expect(isWrittenAnew(), name).toBe(true);
  }
  // The same 50 milliseconds caused a new writing before the pause.
  vi.advanceTimersByTime(50);
  expect(isWrittenAnew(), 'while it is paused').toBe(false);
  vi.useRealTimers();
});

test('blasts go on for their time, and end with the battle', () => {
  hit('cannon');
  hit('direct');
  const effectsAt = (time: number) => {
    s.elapsed = time;
    units.update(s, seen, camera);
    return units.effectEvents.map(({ kind }) => kind);
  };
  expect(effectsAt(0.1)).toEqual(['cannon', 'direct']);
  // The direct hit is over by now, while the cannon blast still burns.
  expect(effectsAt(0.7)).toEqual(['cannon']);
  expect(written(units).smoke).toBeGreaterThan(0);
  units.reset();
  // The reset sets the cursor back to 0, so the log is read again: the cannon blast is young
  // enough to return, the direct hit is not.
  expect(effectsAt(0.8)).toEqual(['cannon']);
  s.phase = 'victory';
  expect(effectsAt(0.9)).toEqual([]);
  expect(written(units).smoke).toBeUndefined();
  s.phase = 'running';
  // The end of the battle is final for its blasts; running on does not bring them back.
  expect(effectsAt(1)).toEqual([]);
});

test('of many blasts the newest are shown', () => {
  for (let i = 0; i < 60; i++) hit('cannon', i);
  for (let i = 0; i < 30; i++) hit('direct', i);
  s.elapsed = 0.1;
  units.update(s, seen, camera);
  const places = units.effectEvents.map(({ position }) => position.x);
  // Each group drops its oldest: cannon blasts 12 to 59 remain, then direct hits 6 to 29, so index
  // 48 holds the first direct hit, at 6.
  expect([places.length, places[0], places[48]]).toEqual([48 + 24, 12, 6]);
});

test('what was got ready for drawing is put away again, and everything is freed', () => {
  field(s, 0);
  units.update(s, seen, camera);
  const before = written(units);
  // Samples fill even the empty batches; putting them away must restore the very counts written
  // before.
  const putAway = units.showSamples();
  expect([...units.batches.values()].every(({ mesh }) => mesh.visible && mesh.count > 0)).toBe(true);
  putAway();
  expect(written(units)).toEqual(before);
  const held = heldBy(units.group);
  // Taken before `dispose`, to listen for the release of these two textures, which belong to the
  // batches and not to the models.
  const textures = [units.fixed.tracer, units.fixed.muzzle].map(
    ({ mesh }) => (mesh.material as MeshBasicMaterial).map,
  );
  const freed = vi.fn();
  for (const texture of textures) texture?.addEventListener('dispose', freed);
  units.dispose();
  expect([held(), units.scene.children.length, freed.mock.calls.length]).toEqual([0, 0, 2]);
});
