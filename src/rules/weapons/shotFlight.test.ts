/*
 * Checks the flight of shots, their interception by a defended site, their looks, and the pulse of
 * a marked target. The expected numbers are worked out by hand from one sloping terrain and one
 * basic shot, which the tests spread and alter. Interceptions are compared through the same noise
 * function that is handed to `defend`, so no noise value is written down here.
 */
import { expect, test } from 'vitest';
import { noise } from '../formations/stableNoise';
import { defend, markStrength, pose } from './shotFlight';
import { shotStyle, smoky } from './shotStyles';

/**
 * The ground rises by 1 for every 10 units of x: it is 0 at the source and 100 at the target.
 */
const terrain = { heightAt: (x: number) => x / 10 };
const shot = { id: 7, kind: 'artillery', from: { x: 0, y: 0 }, target: { x: 1000, y: 400 } };

// A cannon has no tracer of its own and gets the arc of the common shell, 8.
test.each([
  ['artillery', 130],
  ['rocket', 130],
  ['grenade', 65],
  ['cannon', 8],
  ['vehicle_mg', 2],
  ['drone_bomb', 0],
])('%s climbs %d above the chord half way', (kind, arc) => {
  const flight = { ...shot, kind, muzzle: { x: 0, y: 0, z: 20 }, target: { x: 1000, y: 400, z: 60 } };
  // The chord runs from 20 to 60 and is at 40 half way. There 4 · arc · 0.5 · 0.5 adds exactly the
  // arc, and its slope is nil, which leaves `dz` at the chord's rise of 40.
  expect(pose(flight, 0.5, terrain)).toMatchObject({ x: 500, y: 200, z: 40 + arc, dx: 1000, dz: 40 });
  expect(pose(flight, 1, terrain)).toMatchObject({ x: 1000, y: 400, z: 60 });
});

test('a shot without heights starts above its source and ends above the ground', () => {
  // Ground 0 plus the default 12 at the start; ground 100 plus 4 at the end.
  expect(pose(shot, 0, terrain).z).toBe(12);
  expect(pose({ ...shot, sourceHeight: 90 }, 0, terrain).z).toBe(90);
  expect(pose(shot, 1, terrain).z).toBe(104);
});

// With a fuse the flight is skipped: the bomb sits 8 above the ground of its target, 100 + 8, at
// any fraction.
test('a bomb that sticks stays where it is', () => {
  const stuck = { ...shot, kind: 'sticky', fuse: true };
  const place = { x: 1000, y: 400, z: 108, dx: 1, dy: 0, dz: 0 };
  expect(pose(stuck, 0, terrain)).toMatchObject(place);
  expect(pose(stuck, 0.7, terrain)).toMatchObject(place);
});

test('a defended site meets the shell between its circle and the impact', () => {
  const shell: Parameters<typeof defend>[0] = { ...shot, target: { x: 1000, y: 0 } };
  defend(shell, { id: 'base_1', x: 1000, y: 0 }, terrain, noise);
  // The circle of radius 200 around x = 1000 is entered at x = 800, hence 0.8. The noise then
  // picks a point between 35 and 70 hundredths of the remaining fifth.
  const fraction = 0.8 + 0.2 * (0.35 + 0.35 * noise('7', 413));
  const height = (1000 * fraction) / 10 + 150 + 150 * noise('7', 412);
  expect(shell.defenseBaseId).toBe('base_1');
  expect(shell.interceptFraction).toBeCloseTo(fraction, 12);
  expect(shell.defensePoint?.z).toBeCloseTo(height, 9);
  // At the intercept fraction the flight has reached its shortened end, so the arc adds nothing
  // and the pose is the defence point itself.
  const end = pose(shell, fraction, terrain);
  expect(end.x).toBeCloseTo(1000 * fraction, 9);
  expect(end.z).toBeCloseTo(height, 9);
});

// The source is 10 from the centre, so the entry is 0 and the noise works on the whole path.
test('a shell from inside the circle is met on the second third of its way', () => {
  const shell: Parameters<typeof defend>[0] = { ...shot, target: { x: 50, y: 0 } };
  defend(shell, { id: 'base_0', x: 10, y: 0 }, terrain, noise);
  expect(shell.interceptFraction).toBeCloseTo(0.35 + 0.35 * noise('7', 413), 12);
});

// Rows follow size × growth × 1.2 for the length. The sniper's is 3 · 1.3 · 1.2 = 4.68, while
// artillery, which doesn't grow in 2030, has 28.08 · 1.2 = 33.696. A fuse replaces both measures
// by 5 and 3.
test.each([
  [{ kind: 'sniper' }, 4.68, 0.702],
  [{ kind: 'vehicle_mg', sourceRole: 'tank' }, 7.9092, 0.9126],
  [{ kind: 'vehicle_mg', sourceRole: 'ifv' }, 9.49104, 1.09512],
  [{ kind: 'lab_cannon' }, 18.98208, 1.09512],
  [{ kind: 'crawler_round' }, 47.4552, 1.423656],
  [{ kind: 'cannon' }, 28.08, 2.34],
  [{ kind: 'artillery' }, 33.696, 2.16],
  [{ kind: 'rocket' }, 50.544, 3.24],
  [{ kind: 'sticky', fuse: true }, 5, 3],
])('%o of 2030 has its size', (kind, length, width) => {
  const style = shotStyle({ ...kind, era: '2030' });
  expect(style.length).toBeCloseTo(length, 9);
  expect(style.width).toBeCloseTo(width, 9);
});

test('an upgraded laboratory fires dark rounds with a streak', () => {
  expect(shotStyle({ kind: 'lab_cannon' })).toMatchObject({ color: '#fff9d9', tail: 0 });
  expect(shotStyle({ kind: 'lab_cannon', labUpgraded: true })).toMatchObject({ color: '#08090b', tail: 3 });
});

test('three in ten shells trail smoke, and no bullet does', () => {
  const ids = Array.from({ length: 2000 }, (_, i) => i + 300);
  const share = (kind: string) => ids.filter((id) => smoky({ id, kind })).length / ids.length;
  // One digit of precision lets the share be off by less than 0.05.
  expect(share('artillery')).toBeCloseTo(0.3, 1);
  expect(share('direct')).toBe(0);
});

test('a marked target pulses for two seconds', () => {
  // The ages are −1, 0.25, 1, 1.75 and 2 seconds: nothing before the mark, the peak after one
  // second, and nothing again from the second on.
  const strengths = [9, 10.25, 11, 11.75, 12].map((time) => markStrength({ frogMarkedAt: 10 }, time));
  expect(strengths).toEqual([0, 0.25, 1, 0.25, 0]);
  // Without a mark the age is NaN, which fails every comparison.
  expect(markStrength({}, 1)).toBe(0);
});
