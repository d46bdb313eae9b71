/*
 * Checks where a gun sits, where its muzzle ends up and how it is pitched, along with the aiming
 * point, the raised weapon and the arms. The ground is flat, so heights can be added up by hand.
 * Some tests put drawing tables on the global object to see when the rules consult them; these are
 * taken away after each test, since a leftover look would change the barrels of the next.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { pose } from './shotFlight';
import { weaponMount } from './weaponMounts';
import { personnelAiming, personnelArmPose, targetPoint, weaponPose } from './weaponPose';

const terrain = { heightAt: () => 5 };
/**
 * The body faces along x and the gun along y, which shows which of the two headings a pose has
 * used.
 */
const tank = { type: 'vehicle', role: 'tank', x: 100, y: 100, z: 5, heading: 0, aimHeading: Math.PI / 2 };

afterEach(() => vi.unstubAllGlobals());

test('without a target a raised gun is level and a lowered one points at the ground', () => {
  const raised = weaponPose(tank, null, terrain, 'cannon', 'low');
  expect(raised).toMatchObject({ heading: Math.PI / 2, pitch: 0 });
  expect(raised.muzzle.x).toBeCloseTo(100, 9);
  // No drawn model is present, so the barrel has its default length of 26 and pivots 4 − 0.02 · 26
  // = 3.48 ahead of the tank. The muzzle's height is 5 + 10.75.
  expect(raised.muzzle.y).toBeCloseTo(100 + 4 - 0.02 * 26 + 26, 9);
  expect(raised.muzzle.z).toBeCloseTo(15.75, 9);
  // A lowered gun ignores the aim heading and follows the body, 45 degrees down.
  expect(weaponPose(tank, null, terrain, 'cannon', 'low', null, false)).toMatchObject({
    heading: 0,
    pitch: -Math.PI / 4,
  });
});

test('the barrel points along the start of the flight', () => {
  const gun = { ...tank, type: 'artillery', role: undefined };
  const target = { x: 100, y: 700, z: 9 };
  const weapon = weaponPose(gun, target, terrain, 'artillery', 'low');
  const flight = pose({ kind: 'artillery', from: gun, muzzle: weapon.muzzle, target }, 0, terrain);
  // Both slopes add four arcs, here 520, to the rise. They agree to two digits and not fully,
  // because the muzzle is placed once more after the last refinement of the pitch.
  expect(weapon.pitch).toBeCloseTo(Math.atan2(flight.dz, Math.hypot(flight.dx, flight.dy)), 2);
});

// The horizontal distance is held at 1 or more, so the pitch stays short of a right angle.
test('a target straight above counts as one unit away', () => {
  const soldier = { type: 'infantry', x: 0, y: 0, z: 5 };
  const { pitch, origin } = weaponPose(soldier, { x: 0, y: 0, z: 300 }, terrain);
  expect(pitch).toBeGreaterThan(1.5);
  expect(pitch).toBeLessThan(Math.PI / 2);
  // Ground height 5 plus 7 for a standing soldier in the plain style.
  expect(origin.z).toBe(12);
});

test('only a look that the caller hands in makes modern armour', () => {
  const modern = { ...tank, role: 'ifv', era: '2030' };
  const look = { role: 'heavy', tank: { barrel: 20, gunHeight: 8.6 } };
  vi.stubGlobal('OrvaneRiVoMiniatures', { appearance: () => look });
  // The global look says "heavy", yet the mount stays that of a plain vehicle, because no look was
  // handed in.
  expect(weaponMount(modern, 'cannon', 'basic')).toMatchObject({ x: 1.5, length: 25 });
  expect(weaponMount(modern, 'cannon', 'basic', look)).toMatchObject({ z: 8.6, length: 20 });
  // A tank's barrel, though, follows the model that is drawn.
  expect(weaponMount(tank, 'cannon', 'low')).toMatchObject({ z: 8.6, length: 20 });
});

test('the style of the drawn models is looked up at each call', () => {
  const options = { detail: 'low' };
  vi.stubGlobal('OrvaneRiVoRenderOptions', options);
  const gun = { type: 'artillery', x: 0, y: 0, fireMode: 'point_defense' };
  expect(weaponMount(gun, 'artillery')).toMatchObject({ x: 2, z: 15, length: 34 });
  // The same options object is changed in place, as when a player switches style. The point
  // defence barrel is then 18 long and pivots at 14 − 18 / 2 = 5.
  options.detail = 'basic';
  expect(weaponMount(gun, 'artillery')).toMatchObject({ x: 5, z: 13, length: 18 });
});

test('aims at the body, in the record that is handed in', () => {
  const point = { x: 0, y: 0, z: 0 };
  expect(targetPoint(tank, terrain, point)).toBe(point);
  // The tank stands at 5, and a vehicle is aimed at 9 above that.
  expect(point).toEqual({ x: 100, y: 100, z: 14 });
  const flyer = { type: 'infantry', flying: true, x: 1, y: 2, z: 30, jumpHeight: 1 };
  // A flyer is lifted to at least 90 above the ground, so 5 + 90 = 95 wins over its own 30; the
  // jump of 1 and a lift of 4 come on top.
  expect(targetPoint(flyer, terrain)).toEqual({ x: 1, y: 2, z: 95 + 1 + 4 });
  // A laboratory without a height of its own stands on the ground: 5 + 22.
  expect(targetPoint({ labId: 'west_1', x: 1, y: 2 }, terrain).z).toBe(27);
});

// An aim holds for 0.6 seconds and a shot for 0.4. The last three rows have both fresh and still
// fail, for a modern role, for flying, and for being no soldier.
test.each([
  [{ type: 'infantry' }, 10.6, undefined, true],
  [{ type: 'infantry' }, 10.7, undefined, false],
  [{ type: 'scout' }, 20, 19.7, true],
  [{ type: 'infantry', modernRole: 'dog' }, 10, 10, false],
  [{ type: 'scout', flying: true }, 10, 10, false],
  [{ type: 'vehicle' }, 10, 10, false],
])('%o at %d s, last shot at %s: weapon raised %s', (unit, time, firedAt, raised) => {
  const soldier = { ...unit, x: 0, y: 0, aimPoint: { x: 1, y: 1 }, aimUpdatedAt: 10 };
  expect(personnelAiming(soldier, time, firedAt)).toBe(raised);
});

test('the hands lie on both sides of the grip', () => {
  const weapon = weaponPose({ type: 'infantry', x: 0, y: 0, z: 0 }, null, terrain, 'direct', 'low');
  // The grip is at 1.4 · 0.5 = 0.7 forward and 8 · 0.5 = 4 up. The arm's joint lies 0.45 · 0.5 =
  // 0.225 higher and 1.7 · 0.5 = 0.85 to the side, and side +1 gives the negative y.
  expect(personnelArmPose(weapon, 1)).toMatchObject({ x: 0.7, y: -0.85, z: 4.225, heading: 0 });
  expect(personnelArmPose(weapon, -1).y).toBe(0.85);
});
