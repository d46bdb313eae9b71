/*
 * Checks how soldiers are shared among vehicles, who moves when a vehicle is lost, how ownership
 * splits a formation, and where escorts stand. Each test cuts a fresh battle down to a small
 * column first.
 */
import { expect, test } from 'vitest';
import type { Actor, BattleState } from '../../records/battleTypes';
import { create } from '../state/createBattle';
import { escortPoint, pairEscorts } from './escortPairing';

function column(s: BattleState, vehicles: number, soldiers: number): { tanks: Actor[]; men: Actor[] } {
  const regiment = s.units.filter((u) => u.formationId === s.formations[0].id);
  const tanks = regiment.filter((u) => u.type === 'vehicle').slice(0, vehicles);
  const men = regiment.filter((u) => u.type === 'infantry').slice(0, soldiers);
  // Pairing reads `s.units`, so trimming it here fixes the numbers being shared.
  s.units = [...tanks, ...men];
  return { tanks, men };
}

/** How many soldiers follow each vehicle. */
function loads(tanks: readonly Actor[], men: readonly Actor[]): number[] {
  return tanks.map((v) => men.filter((u) => u.alive && u.escortId === v.id).length);
}

test.each([
  [10, 50, [5, 5, 5, 5, 5, 5, 5, 5, 5, 5]],
  [3, 7, [3, 2, 2]],
  [4, 2, [1, 1, 0, 0]],
])('%i vehicles share %i soldiers evenly, in numbered places', (vehicles, soldiers, expected) => {
  const s = create();
  const { tanks, men } = column(s, vehicles, soldiers);
  for (const u of men) u.escortId = null;
  pairEscorts(s);
  expect(loads(tanks, men)).toEqual(expected);
  for (const v of tanks) {
    const slots = men.filter((u) => u.escortId === v.id).map((u) => u.escortSlot);
    expect(slots).toEqual(slots.map((_, i) => i));
  }
});

test('the soldiers of a lost vehicle find new ones, and the others stay where they are', () => {
  const s = create();
  const { tanks, men } = column(s, 10, 50);
  const before = men.map((u) => u.escortId);
  tanks[4].alive = false;
  // Another era's pass must leave this formation alone, even though one of its vehicles is already
  // lost.
  pairEscorts(s, '2030');
  expect(men.map((u) => u.escortId)).toEqual(before);
  pairEscorts(s, '1970');
  // 50 soldiers over 9 vehicles is 5 each with 5 left over: five squads of 6, four of 5, and 0 for
  // the lost vehicle.
  expect(loads(tanks, men).sort()).toEqual([0, 5, 5, 5, 5, 6, 6, 6, 6, 6]);
  const moved = men.filter((u, i) => u.escortId !== before[i]);
  expect(moved).toHaveLength(5);
  // Only a soldier whose vehicle changed is told to rejoin.
  expect(men.filter((u) => u.escortRejoin)).toEqual(moved);

  for (const v of tanks) v.alive = false;
  pairEscorts(s);
  expect(men.every((u) => u.escortId === null)).toBe(true);
});

test('players who share a formation keep their own soldiers', () => {
  const s = create();
  const { tanks, men } = column(s, 3, 7);
  // The mere presence of this state makes pairing respect owners.
  s.networkFactionState = { cursors: {} };
  tanks.forEach((v, i) => {
    v.networkOwner = i === 2 ? 'b' : 'a';
  });
  men.forEach((u, i) => {
    u.networkOwner = i < 4 ? 'b' : 'a';
  });
  pairEscorts(s);
  // Owner a has 3 soldiers for two vehicles, owner b has 4 for one.
  expect(loads(tanks, men)).toEqual([2, 1, 4]);
  for (const u of men) expect(s.actorIndex.get(u.escortId ?? '')?.networkOwner).toBe(u.networkOwner);
});

test('escorts stand in rows of three behind their vehicle', () => {
  const s = create();
  const { tanks, men } = column(s, 1, 6);
  const [v] = tanks;
  // The aim points down the map while the goal lies far to the left, so the test shows that aim
  // decides the direction.
  Object.assign(v, { x: 2000, y: 1200, aimHeading: Math.PI / 2, goal: { x: 10, y: 1200 } });
  pairEscorts(s);
  const places = men.map((u) => escortPoint(u, v));
  const behind = places.map((p) => v.y - p.y);
  // The first row stands 22 to 40 behind, the second starts at 36, so the rows may overlap
  // slightly.
  for (const distance of behind.slice(0, 3)) expect(distance).toBeGreaterThanOrEqual(22);
  for (const distance of behind.slice(0, 3)) expect(distance).toBeLessThan(40);
  for (const distance of behind.slice(3)) expect(distance).toBeGreaterThanOrEqual(36);
  // The vehicle looks down the map, so its right hand points to smaller x.
  expect(places[0].x).toBeGreaterThan(places[2].x);
  // At the goal, x would be 10 plus 5 to 21, which the map margin raises to 35.
  expect(escortPoint(men[0], v, true).x).toBe(35);
});
