/*
 * Drives a joint defence line through its whole life: a tap lays it, formations march to their
 * sectors and hold them, reserve armour leaves and returns, and a new order takes units out of it.
 * Most cases start from a battle whose line is already laid, then place units by hand and call
 * jointTactics directly. Time passes only where a test sets s.elapsed, so the order of arrivals,
 * clock changes and tactics calls is what each case checks.
 */
import { expect, test } from 'vitest';
import type { Actor } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { routeTo } from '../motion/routeRequests';
import { mapClick } from '../orders/mapClick';
import { arrive, formation, membersOf, openedBattle } from '../testing/openedBattle';
import { assignFormation } from './formationStations';
import { jointTactics } from './jointDefenseTactics';
import { jointPlacement, jointPoint } from './jointLineFrame';
import { jointPreview, selectFormation } from './orderPreviews';

function lineAt(x: number) {
  const s = openedBattle();
  const result = mapClick(s, x, 1100, { joint: true });
  return { s, result };
}

// The tapped x is clamped to the range from 240 to WIDTH - 100, so 100 is raised to 240, 2000
// passes unchanged and WIDTH comes back 100 lower.
test.each([
  [100, 240],
  [2000, 2000],
  [WIDTH, WIDTH - 100],
])('a line tapped at x %d is laid at %d', (tapped, laid) => {
  const { s, result } = lineAt(tapped);
  expect(result).toEqual({ kind: 'joint_defense', x: laid, count: 3, era: '1970' });
  expect(s.inputMode).toEqual({ kind: 'none' });
  expect(s.sequence).toBe(1);
});

test('the main formation takes the middle of the line', () => {
  const { s } = lineAt(2000);
  expect(s.formations.map((f) => f.jointSector?.index)).toEqual([0, 1, 2]);
  expect(formation(s, 'main_1').jointSector).toMatchObject({ index: 1, centerY: HEIGHT / 2 });
  // The stage stays 'defend_move' until jointTactics finds enough members settled.
  expect(formation(s, 'main_1')).toMatchObject({ shape: '联防', task: 'defend', stage: 'defend_move' });
});

test('a line that nobody can hold answers the tapped place', () => {
  const s = openedBattle();
  for (const u of s.units) u.alive = false;
  // With no living member, deployJointDefense returns before it stores a line, yet the tap still
  // gets an answer with its own x.
  expect(mapClick(s, 1234, 1100, { joint: true })).toMatchObject({ x: 1234, count: 0 });
});

test('a point of the line finds its way to the map and back', () => {
  const placement = jointPlacement(2000, 900, 0.7, 9);
  // The size 9 is cut to the upper limit of 1.4, so the round trip below covers turning and
  // scaling together.
  expect(placement.scale).toBe(1.4);
  const there = jointPoint({ x: 1910, y: 1500 }, placement);
  // The line's origin has no offset to turn or scale, so it lands exactly on the placement point.
  expect(jointPoint({ x: 2000, y: HEIGHT / 2 }, placement)).toEqual({ x: 2000, y: 900 });
  expect(jointPoint(there, placement, true).x).toBeCloseTo(1910);
  expect(jointPoint(there, placement, true).y).toBeCloseTo(1500);
});

test('a formation holds its sector once three of four members stand in it', () => {
  const { s } = lineAt(2000);
  const f = formation(s, 'wing_2');
  const members = membersOf(s, f);
  const enough = Math.ceil(members.length * 0.75);
  // Starting at index 1 leaves the formation one member short of three quarters; member 0 closes
  // that gap later.
  arrive(members.slice(1, enough));
  jointTactics(s, f);
  expect(f.hold).toBe(false);
  arrive(members.slice(0, 1));
  // One member fleeing a hazard blocks holding, however many others have settled.
  members[2].reaction = { until: 9, resumeGoal: { x: 0, y: 0 }, hazard: true };
  jointTactics(s, f);
  expect(f.hold).toBe(false);
  members[2].reaction = null;
  jointTactics(s, f);
  expect(f).toMatchObject({ hold: true, stage: 'defend_hold' });
});

test('the reserve drives to a threatened neighbour and comes home 8 s after the last threat', () => {
  const { s } = lineAt(2000);
  const f = formation(s, 'main_1');
  arrive(membersOf(s, f));
  const reserve = membersOf(s, f).filter((u) => u.tacticalRole === 'line_reserve');
  expect(reserve.length).toBeGreaterThan(0);
  // Threats count only when alive, not airborne and known to the commanding team, hence the copy
  // of a unit with `known` set.
  const enemy = (y: number) => ({ ...s.units[0], id: `e${y}`, team: 1, known: true, x: 2300, y }) as Actor;
  // At x 2300 all three are 300 from the line, within the reach of 420. Two stand before wing_2,
  // which outweighs the single one at 1150, and the reserve aims at their mean y of (200 + 300) /
  // 2 = 250.
  s.enemies = [enemy(200), enemy(300), enemy(1150)];
  jointTactics(s, f);
  for (const u of reserve) {
    expect(u.reserveSupport).toEqual({ sectorId: 'wing_2', lastThreat: 0, returning: false });
    expect(u.goal.y).toBeLessThan(400);
  }
  s.enemies = [];
  // Exactly 8 s after the last threat is still too early, because the wait must be exceeded; 9 s
  // sends the reserve home.
  s.elapsed = 8;
  jointTactics(s, f);
  expect(reserve[0].reserveSupport?.returning).toBe(false);
  s.elapsed = 9;
  jointTactics(s, f);
  expect(reserve[0].goal).toEqual(reserve[0].jointHome);
  // The job is cleared on a later call, once the vehicle stands at home, not when it turns back.
  arrive(reserve);
  jointTactics(s, f);
  expect(reserve[0].reserveSupport).toBeNull();
});

test('after losses and a bombardment everybody goes back to the place that he has', () => {
  const { s } = lineAt(2000);
  const f = formation(s, 'main_1');
  const members = membersOf(s, f);
  const homes = members.map((u) => ({ ...u.jointHome }));
  // Losing every third member leaves gaps all along the line; survivors must not be shifted to
  // close them.
  for (const u of members.filter((_, i) => i % 3 === 0)) u.alive = false;
  for (const u of members) routeTo(s, u, { x: 1200, y: 1200 });
  assignFormation(s, f, f.defenseAnchor, true);
  members.forEach((u, i) => {
    if (u.alive) expect(u.goal).toEqual(homes[i]);
  });
});

test('reserve armour that was stopped on its way home sets out again', () => {
  const { s } = lineAt(2000);
  const f = formation(s, 'main_1');
  arrive(membersOf(s, f));
  const [u] = membersOf(s, f).filter((member) => member.tacticalRole === 'line_reserve');
  const home = { ...u.jointHome };
  // 400 away is far beyond the 20 that counts as home. With its goal at its own position the
  // vehicle isn't travelling, so only the distance check tells a stopped one from one that has
  // arrived.
  u.x += 400;
  Object.assign(u, {
    reserveSupport: { sectorId: f.id, lastThreat: 0, returning: true },
    goal: { x: u.x, y: u.y },
  });
  s.elapsed = 9;
  jointTactics(s, f);
  expect(u.goal).toEqual(home);
  arrive([u]);
  jointTactics(s, f);
  expect(u.reserveSupport).toBeNull();
});

test('units that leave the line have no home in it any more', () => {
  const { s } = lineAt(2000);
  const f = formation(s, 'wing_2');
  // Makes sure that there are homes to lose, or the last check would pass without proving
  // anything.
  expect(membersOf(s, f).every((u) => u.jointHome)).toBe(true);
  selectFormation(s, f.id);
  mapClick(s, 1200, 900, { command: 'defend' });
  expect(membersOf(s, f).some((u) => u.jointHome)).toBe(false);
});

test('the preview covers every unit of the era and follows the finger', () => {
  const s = openedBattle();
  const points = jointPreview(s, { x: 2000, y: 900 }, 0, 1);
  expect(points).toHaveLength(300);
  const moved = jointPreview(s, { x: 2000, y: 1000 }, 0, 1);
  // At heading 0 and size 1 the shift passes through one to one. Comparing by index needs both
  // previews to list the units in the same order.
  expect(moved[5].y - points[5].y).toBeCloseTo(100);
});
