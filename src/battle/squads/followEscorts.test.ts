/*
 * Drives `followEscorts` on a small field and checks which duty wins for a soldier: rejoining,
 * marching, patrolling, fighting, holding a station or obeying an order. Nobody moves by himself
 * here, so the tests place actors by hand and advance `s.elapsed` to reach the next situation.
 * `squad` prepares the start and `passes` repeats the pass over time.
 */
import { expect, test } from 'vitest';
import type { Actor, BattleState, Formation } from '../../records/battleTypes';
import { create } from '../state/createBattle';
import { emptyMatch, field } from '../testing/smallMatch';
import { escortPoint } from './escortPairing';
import { followEscorts } from './followEscorts';

/** A tank with its soldiers, standing in the middle of the map with nothing to do. */
function squad(soldiers = 3): { s: BattleState; f: Formation; v: Actor; men: Actor[] } {
  const s = emptyMatch();
  const [f] = create().formations;
  Object.assign(f, { id: 'a', task: 'advance', stage: 'advance', hold: false });
  s.formations = [f];
  const v = field(s, 0, { type: 'vehicle', role: 'tank', formationId: 'a' });
  const men = Array.from({ length: soldiers }, () => field(s, 0, { formationId: 'a' }));
  followEscorts(s);
  // The soldiers count as having reached their vehicle, so the tests start from a settled squad.
  for (const u of men) u.escortRejoin = false;
  return { s, f, v, men };
}

/** Repeats the pass as a battle does, without moving anybody. */
function passes(s: BattleState, until: number): void {
  while (s.elapsed < until) {
    // The clock moves in steps of 0.8 and stops at or just after the limit: `passes(s, 4.5)` ends
    // at 4.8, still before the first patrol is due at 5.
    s.elapsed += 0.8;
    followEscorts(s);
  }
}

const TANK = { type: 'vehicle', role: 'tank', x: 2400 } as const;

test('a soldier with a new vehicle goes to it first, then marches behind it', () => {
  const { s, v, men } = squad();
  const [u] = men;
  u.escortRejoin = true;
  followEscorts(s);
  expect(u).toMatchObject({ combatBehavior: 'rejoin_armor', moveSpeed: 34 });
  // Puts the soldier on his goal, as if he had walked there.
  Object.assign(u, u.goal);
  v.moveSpeed = 37;
  // The vehicle drives on, so the old goal no longer fits and a new one must follow it.
  v.x += 60;
  u.escortRejoin = false;
  followEscorts(s);
  expect(u).toMatchObject({ combatBehavior: 'formation_march', moveSpeed: 44, needsPath: false });
  expect(Math.hypot(u.goal.x - v.x, u.goal.y - v.y)).toBeLessThan(60);
});

test('patrols start after five seconds, one at a time and in turn', () => {
  const { s, v, men } = squad();
  passes(s, 4.5);
  expect(men.some((u) => u.patrolJob)).toBe(false);
  // The clock reaches 5.6 here, so the next patrol is due at 10.6.
  passes(s, 5);
  expect(v.patrolUnitId).toBe(men[0].id);
  expect(men[0]).toMatchObject({ combatBehavior: 'patrol_explore', patrolJob: { returning: false } });
  const { destination } = men[0].patrolJob ?? { destination: v };
  // Destinations lie on a circle of radius 200 around the vehicle, whatever direction is chosen.
  expect(Math.hypot(destination.x - v.x, destination.y - v.y)).toBeCloseTo(200);
  passes(s, 9);
  expect(men.filter((u) => u.patrolJob)).toEqual([men[0]]);
  // At 11.2 the second soldier's turn comes. The first still had patrol time until 21.6, so it is
  // the new patrol that sends him back.
  passes(s, 11);
  expect(v.patrolUnitId).toBe(men[1].id);
  expect(men[0].patrolJob?.returning).toBe(true);
});

test('a patrol that sees an enemy turns back at once', () => {
  const { s, v, men } = squad();
  const [u] = men;
  passes(s, 5);
  // At 150 from the vehicle he is beyond the 80 at which a patrol ends, so the turn back stays
  // visible.
  Object.assign(u, { x: v.x + 150 });
  // The enemy stands outside attack range and is not marked as known: seeing him must be enough,
  // without a target to shoot at.
  const enemy = field(s, 1, { x: u.x + u.attackRange + 50, y: u.y });
  followEscorts(s);
  expect(u).toMatchObject({ combatBehavior: 'patrol_return', patrolJob: { returning: true } });
  enemy.alive = false;
  // Within 80 of the vehicle the returning patrol is over and the vehicle is free of it.
  Object.assign(u, { x: v.x - 70 });
  followEscorts(s);
  expect(u.patrolJob).toBeNull();
  expect(v.patrolUnitId).toBeNull();
});

test('a soldier fights for nine seconds after he last had a target, unless his formation rushes on', () => {
  const { s, f, men } = squad(1);
  const [u] = men;
  const enemy = field(s, 1, { x: u.x + 100, y: u.y });
  // Set by hand, because no vision update runs in this test.
  enemy.known = true;
  followEscorts(s);
  expect(u).toMatchObject({ targetId: enemy.id, combatUntil: 9, lastContact: { x: enemy.x, y: enemy.y } });
  enemy.alive = false;
  // The clock stops at 8.8, just short of the 9 seconds, so he still searches although the target
  // is gone.
  passes(s, 8.5);
  expect(u).toMatchObject({ targetId: null, combatBehavior: 'search_contact' });
  f.task = 'rush';
  followEscorts(s);
  expect(u.combatBehavior).toBe('formation_march');
});

test('an order, a reaction and a placed march leave a soldier where he is', () => {
  const { s, f, men } = squad();
  const [ordered, evading, placed] = men;
  ordered.commandActive = true;
  evading.reaction = { until: 5, resumeGoal: { x: 0, y: 0 } };
  Object.assign(f, { placedMarch: true, hold: true, stage: 'defend_hold' });
  placed.formationStation = { x: 1000, y: 1000 };
  // Copies taken before the pass let the comparison below show that no field changed.
  const before = [evading, placed].map((u) => structuredClone(u));
  followEscorts(s);
  expect(ordered.combatBehavior).toBe('personal_formation');
  expect([evading, placed]).toEqual(before);
});

test('on the rush nobody turns straight into the reach of a strongpoint', () => {
  const { s, f, v, men } = squad(1);
  const [u] = men;
  f.task = 'rush';
  Object.assign(v, { x: u.x + 300 });
  // The vehicle stands 500 from the centre, 30 outside the radius of 470.
  s.contacts = [{ id: 'c', x: v.x, y: v.y + 500, radius: 470, active: true, known: true, health: 1 }];
  const place = escortPoint(u, v);
  const closeBy = { x: place.x - 10, y: place.y };
  Object.assign(u, { goal: closeBy, path: [closeBy], pathIndex: 0 });
  followEscorts(s);
  // `toBe` compares identity: the goal was not even replaced by an equal one.
  expect(u.goal).toBe(closeBy);
  // Once the strongpoint is no longer known, the same step is taken, although the goal moves by
  // only 10.
  s.contacts[0].known = false;
  followEscorts(s);
  expect(u.goal).toEqual(place);
});

test("soldiers of a formation that holds go back to their stations, the computer's follow their vehicles", () => {
  const { s, f, men } = squad(1);
  const [u] = men;
  Object.assign(f, { task: 'defend', stage: 'defend_hold' });
  u.formationStation = { x: u.x + 40, y: u.y + 30 };
  const tank = field(s, 1, { ...TANK, x: 3500, formationId: 'enemy_group_0' });
  // This formation is not listed in `s.formations`, so the test sets the pairing itself.
  const other = field(s, 1, { x: 3400, formationId: 'enemy_group_0', escortId: tank.id, escortSlot: 0 });
  followEscorts(s);
  expect(u).toMatchObject({ defenseBehavior: 'return_station', goal: u.formationStation });
  expect(other).toMatchObject({ combatBehavior: 'rest_by_armor', moveSpeed: 34 });
  // Slot 0 lies at most 40 behind and 21 aside, about 45 from the tank.
  expect(Math.hypot(other.goal.x - tank.x, other.goal.y - tank.y)).toBeLessThan(60);
});
