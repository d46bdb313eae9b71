/*
 * Tests when a jolt shakes the view and how strongly, and how the lens flare answers to the
 * camera's pitch. Fixed draws take the place of `random`, so chance decides alike in each run.
 */
import { expect, test } from 'vitest';
import { Camera } from '../../view/camera/camera';
import { impulse, type Shaken } from './cameraShake';
import { stepFlare } from './lensFlare';

function shaken(reduced = false): Shaken {
  const camera = new Camera(4000, 2000);
  camera.focus({ x: 1000, y: 1000, pitch: 30, yaw: 0, projection: 'perspective' }, 2);
  return {
    camera,
    reducedMotion: { matches: reduced } as MediaQueryList,
    effectTime: 50,
    nextImpulseAt: 0,
    secondImpulse: null,
    shake: 0,
  };
}
/** The reach of a jolt at this zoom is 300 units. */
const at = (distance: number) => ({ x: 1000 + distance, y: 1000 });

// At 30 of 300 units the nearness is 0.9, which gives 0.9 × 0.75 = 0.675. At 180 it is 0.4: only a
// draw up to 0.12 lets the jolt through, and then with 0.4 × 0.3 = 0.12.
test.each([
  ['a near blast', at(30), false, [0.5, 0.9], 0.675],
  ['a blast farther away, now and then', at(180), false, [0.1, 0], 0.12],
  ['mostly no blast farther away', at(180), false, [0.2, 0], 0],
  ['nothing out of reach', at(301), false, [0, 0], 0],
  ['nothing for who asked for less motion', at(0), true, [0, 0], 0],
])('the view is shaken by %s', (_case, place, reduced, chances, strength) => {
  const scene = shaken(reduced);
  const draws = [...chances];
  impulse(scene, place, 1, () => draws.shift() ?? 1);
  expect(scene.shake).toBeCloseTo(strength);
});

test('a second blast within ten seconds shakes nothing', () => {
  const scene = shaken();
  // The draw of 0.5 sets the next jolt to 50 + 10 + 5 × 0.5 = 62.5 seconds, so 55 is too early and
  // 66 is late enough.
  impulse(scene, at(0), 1, () => 0.5);
  scene.shake = 0;
  scene.effectTime = 55;
  impulse(scene, at(0), 1, () => 0.5);
  expect(scene.shake).toBe(0);
  scene.effectTime = 66;
  impulse(scene, at(0), 1, () => 0.5);
  expect(scene.shake).toBeGreaterThan(0);
});

test('the lens flashes up while the camera leans down, and fades', () => {
  const { camera, reducedMotion } = shaken();
  const scene = { camera, reducedMotion, flareAt: null, flarePitch: null, flareStrength: 0 };
  stepFlare(scene, 0);
  expect(scene.flareStrength).toBe(0);
  camera.setPitch(29);
  stepFlare(scene, 16);
  // One degree down gives 0.12; the 100 ms that follow leave about 0.089 of it.
  expect(scene.flareStrength).toBeCloseTo(0.12);
  stepFlare(scene, 116);
  expect(scene.flareStrength).toBeCloseTo(0.12 * Math.exp(-0.3));
});
