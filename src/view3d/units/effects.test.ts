/*
 * Checks effects, shots and the batches beneath them by counting instances or reading their raw
 * matrices. Each test starts with new units, and whoever draws more than once sets the counts to 0
 * in between, because adding appends. In a matrix the numbers 0 to 2, 4 to 6 and 12 to 14 hold the
 * first axis, the second axis and the place, with y stored negated.
 */
import { BoxGeometry, PerspectiveCamera } from 'three';
import { beforeEach, expect, test } from 'vitest';
import type { RenderOptions } from '../../page/renderOptions';
import { choose, unseenUnits, written } from '../testing/unseenUnits';
import type { EffectRecord } from './effectRecord';
import type { DrawnShot } from './tracers';
import type { Units } from './units';

let units: Units;

beforeEach(() => {
  units = unseenUnits();
});

/**
 * Over water the smoke would end after 2.5 s, and the row that expects it at 3 s would fail.
 */
const DRY = { x: 2265, y: 1170 };

function shown(effect: Partial<EffectRecord>, age: number): Record<string, number> {
  for (const batch of units.batches.values()) batch.count = 0;
  // The effect starts at 0, so the age doubles as battle time. The fixed id fixes the number of
  // puffs, which depends on the seed.
  units.explosion(
    { id: 3, time: 0, type: 'impact', kind: 'cannon', position: DRY, ...effect },
    age,
    () => true,
  );
  return written(units);
}

// The ages lie on either side of the limits: the fireball ends at 0.5 s, the debris at 1.2 s and
// the muzzle flash at 0.12 s. At 1.3 s the ten flashes of the charge are therefore its flames
// alone.
test.each<[string, Partial<EffectRecord>, number, Record<string, number>]>([
  ['a bullet flashes once', { kind: 'direct' }, 0.3, { flash: 1 }],
  ['and leaves nothing', { kind: 'direct' }, 0.6, {}],
  ['a shell throws earth', { kind: 'cannon' }, 0.3, { flash: 5, smoke: 2, debris: 9 }],
  ['its smoke stays for a while', { kind: 'cannon' }, 3, { smoke: 2 }],
  ['a charge burns', { kind: 'demolition' }, 1.3, { flash: 10, smoke: 3 }],
  ['a rifle flashes', { type: 'weapon_fired', kind: 'direct' }, 0.1, { muzzle: 1 }],
  ['but not for long', { type: 'weapon_fired', kind: 'direct' }, 0.13, {}],
  ['a thrown grenade does not', { type: 'weapon_fired', kind: 'grenade' }, 0.1, {}],
  ['a shield lights up', { type: 'shield_impact' }, 0.1, { flash: 1 }],
])('%s', (_name, effect, age, expected) => {
  expect(shown(effect, age)).toEqual(expected);
});

// Fire covers flash and muzzle, smoke and sparks together cover smoke and debris, and switching
// effects off hides the tracers as well.
test.each<[Partial<RenderOptions>, string[]]>([
  [{}, ['body', 'tracer', 'flash', 'muzzle', 'smoke', 'debris']],
  [{ effects: false }, ['body']],
  [{ smoke: false, sparks: false }, ['body', 'tracer', 'flash', 'muzzle']],
  [{ fire: false }, ['body', 'tracer', 'smoke', 'debris']],
])('with %o one sees %j', (chosen, expected) => {
  choose(chosen);
  for (const key of ['body', 'tracer', 'flash', 'muzzle', 'smoke', 'debris']) {
    units.add(key, 0, 0, 0, 1, 1, 1, 0, '#ffffff');
  }
  expect(Object.keys(written(units))).toEqual(expected);
});

test('without black smoke the white one stays, and what is all but transparent is left out', () => {
  choose({ blackSmoke: false });
  for (const color of ['#25282b', '#eef2f2']) units.add('smoke', 0, 0, 0, 1, 1, 1, 0, color);
  // This puff has the permitted colour, so only its alpha can keep it out.
  units.add('smoke', 0, 0, 0, 1, 1, 1, 0, '#eef2f2', 0.01);
  expect(written(units)).toEqual({ smoke: 1 });
});

/**
 * Covers 100 units in one second from time 0, so the time is also the share of the way flown.
 */
const shell = (more: Partial<DrawnShot> = {}) =>
  ({
    id: 301,
    kind: 'rocket',
    from: { x: 0, y: 0 },
    muzzle: { x: 0, y: 0, z: 10 },
    target: { x: 100, y: 0, z: 10 },
    start: 0,
    duration: 1,
    ...more,
  }) as DrawnShot;

test('a smoking shell trails one puff for each 25 ms of its flight, and four at most', () => {
  // Whether a shell smokes depends on its id, so the test looks for the first one that does.
  const smoking = Array.from({ length: 20 }, (_, id) => id).find((id) => {
    units.fixed.smoke.count = 0;
    units.projectile(shell({ id }), 0.5, null);
    return units.fixed.smoke.count > 0;
  });
  // After 20 ms no full step of 25 ms has passed, after 60 ms there are two, and after 500 ms
  // twenty, which the limit cuts to four.
  const puffs = [0.02, 0.06, 0.5].map((time) => {
    units.fixed.smoke.count = 0;
    units.projectile(shell({ id: smoking }), time, null);
    return units.fixed.smoke.count;
  });
  expect(puffs).toEqual([0, 2, 4]);
});

test('a shot that flies straight at the eye can still be seen', () => {
  const lens = new PerspectiveCamera();
  lens.position.set(500, 0, 10);
  // Must be set before lookAt, which uses it to orient the lens.
  lens.up.set(0, 0, 1);
  lens.lookAt(0, 0, 10);
  lens.updateMatrixWorld();
  units.projectile(shell({ kind: 'direct', id: 1 }), 0.5, { lens });
  // The second axis is the width of the streak. Seen end on, it has no sideways direction on the
  // screen to take its width from, and must still not shrink to nothing.
  const [, , , , x, y, z] = units.fixed.tracer.matrices;
  expect(Math.hypot(x, y, z)).toBeCloseTo(0.54, 5);
});

test('a barrel that is raised rises towards its muzzle, whatever its heading', () => {
  for (const heading of [0, 1, 2, 3, 4, 5])
    units.add('detail', 0, 0, 0, 2, 1, 1, heading, '#ffffff', 1, -0.5, true);
  // Instance i has heading i. Its first axis keeps the length 2, of which the tilt of -0.5 lifts 2
  // * sin(0.5), about 0.96, at each heading.
  for (let i = 0; i < 6; i++) {
    const [x, y, z] = units.fixed.detail.matrices.subarray(16 * i);
    expect([x, y, z].map((length) => length.toFixed(4))).toEqual(
      [2 * Math.cos(0.5) * Math.cos(i), -2 * Math.cos(0.5) * Math.sin(i), 2 * Math.sin(0.5)].map((length) =>
        length.toFixed(4),
      ),
    );
  }
});

test('a shadow lies on the slope under it', () => {
  const [x, y] = [2000, 1800];
  units.add('groundShadow', x, y, units.T.heightAt(x, y), 40, 40, 1, 0.7, '#ffffff');
  const m = units.fixed.groundShadow.matrices;
  for (const side of [-0.5, 0.5]) {
    for (const axis of [0, 4]) {
      // Half an axis from the place leads to the middle of an edge; all four edges must lie within
      // half a unit of the ground.
      const at = (i: number) => m[12 + i] + side * m[axis + i];
      expect(Math.abs(at(2) - units.T.heightAt(at(0), -at(1)))).toBeLessThan(0.5);
    }
  }
});

test('a full batch grows and keeps what it holds', () => {
  units.make('low-balloon', new BoxGeometry(), false, true);
  const balloons = units.batches.get('low-balloon');
  const capacity = balloons?.capacity ?? 0;
  // One more than fits: the 129th instance forces the batch of 128 to double.
  for (let i = 0; i <= capacity; i++) units.add('low-balloon', i, 0, 0, 1, 1, 1, 0, '#ffffff', 0.5);
  expect(balloons).toMatchObject({ count: 129, capacity: 256 });
  expect([balloons?.matrices[12 + 16 * 77], balloons?.alphas?.[77]]).toEqual([77, 0.5]);
  // Growing makes new arrays, and the mesh must be given them too, or it would go on drawing from
  // the old ones.
  expect(balloons?.mesh.instanceMatrix.array).toBe(balloons?.matrices);
  expect(balloons?.mesh.geometry.attributes.instanceAlpha.array).toBe(balloons?.alphas);
});

test('everybody stands on the ground unless his height is known, and flies well above it', () => {
  const ground = units.T.heightAt(2000, 1000);
  const standing = { x: 2000, y: 1000 };
  expect(units.heightFor(standing)).toBe(ground);
  // Moves the same object, so a height remembered for it must not outlive the move.
  standing.x = 2700;
  expect(units.heightFor(standing)).toBe(units.T.heightAt(2700, 1000));
  expect(units.heightFor({ x: 2000, y: 1000, z: 3 })).toBe(3);
  // A flier's height is measured from the ground, and its own z is ignored.
  expect(units.heightFor({ x: 2000, y: 1000, z: 3, flying: true })).toBe(ground + 90);
});
