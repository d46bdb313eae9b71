/*
 * Runs the danger check over a small match that holds one shelled area, and looks at what it
 * writes on actors and formations. The zone goes straight into the state, time is stepped by hand,
 * and nothing here moves an actor along its path, so a test that needs an arrival has to set the
 * position itself.
 */
import { expect, test } from 'vitest';
import { routeTo } from '../../battle/motion/routeRequests';
import { tacticalApi } from '../../battle/serviceTables';
import { emptyMatch, field } from '../../battle/testing/smallMatch';
import type { Actor, BattleState, DangerZone, Point } from '../../records/battleTypes';
import { contains, segmentClear } from '../../rules/battlefield/zoneFootprints';
import { hazard, hazardObstacles, keepsEscaping } from './hazards';
import { watchHazards } from './hazardTick';

const api = tacticalApi;
const CENTER = { x: 2265, y: 1170 };

function shelled(data: Partial<DangerZone> = {}): { s: BattleState; zone: DangerZone } {
  const s = emptyMatch();
  // Two hits give the ground a factor of 1.05 for somebody who stands and 0.7 on the march; with
  // fewer than two it would be 2.
  const zone: DangerZone = {
    ...CENTER,
    radius: 95,
    id: 'artillery:1:2265:1170:',
    kind: 'artillery',
    team: 1,
    hits: 2,
    active: true,
    expiresAt: 100,
    ...data,
  };
  s.dangerZones = [zone];
  return { s, zone };
}

function watch(s: BattleState, from: number, to: number): void {
  // The step equals the period of the check. The clock stays where the loop ends, so later
  // expectations run at about the time `to`.
  for (s.elapsed = from; s.elapsed < to; s.elapsed += 0.2) watchHazards(s, api);
}

function routeCrosses(s: BattleState, a: Actor, zone: DangerZone): boolean {
  // Measured with the factor for the march, because whoever travels may pass nearer than somebody
  // who stands.
  const ground = hazard(s, zone, true);
  let from: Point = a;
  for (const point of a.path) {
    if (!segmentClear(from, point, ground)) return true;
    from = point;
  }
  return false;
}

test('whoever stands under fire runs out of it, waits, and may then go back', () => {
  const { s, zone } = shelled();
  const soldier = field(s, 0, { x: CENTER.x + 20 });
  watch(s, 0, 1);
  expect(soldier.reaction).toMatchObject({ hazard: true, waiting: true, resumeGoal: { x: CENTER.x + 20 } });
  expect(contains(hazard(s, zone), soldier.goal, 25)).toBe(false);
  expect(soldier.goal.x).toBeGreaterThan(CENTER.x);

  // The check has only set a goal and a path, so the soldier is put at his goal by hand. He still
  // has to wait there, because his former goal, 20 from the centre, lies under fire.
  soldier.x = soldier.goal.x;
  soldier.y = soldier.goal.y;
  expect(keepsEscaping(s, soldier)).toBe(true);
  s.elapsed = zone.expiresAt;
  expect(keepsEscaping(s, soldier)).toBe(false);
});

test('crews at their guns stay, and so does whoever hangs in the air', () => {
  const { s } = shelled();
  const gun = field(s, 0, { type: 'artillery', role: undefined });
  const launcher = field(s, 0, { type: 'rocket', pendingFireArea: { x: 0, y: 0, radius: 1 } });
  const parachutist = field(s, 0, { airborne: true });
  watch(s, 0, 2);
  expect([gun, launcher, parachutist].filter(({ reaction }) => reaction)).toEqual([]);
  expect(hazardObstacles(s, gun)).toEqual([]);
});

test('a march that would lead through shelled ground goes round it', () => {
  const { s, zone } = shelled();
  const soldier = field(s, 0, { x: CENTER.x - 400 });
  soldier.goal = { x: CENTER.x + 400, y: CENTER.y };
  // One straight leg from 400 before the centre to 400 behind it at the same height, so it cuts
  // through the middle.
  soldier.path = [soldier.goal];
  expect(routeCrosses(s, soldier, zone)).toBe(true);
  watch(s, 0, 0.2);
  expect(soldier.path.length).toBeGreaterThan(1);
  expect(routeCrosses(s, soldier, zone)).toBe(false);
  // A detour changes only the path: no reaction starts, so there is no former goal to resume.
  expect(soldier.reaction).toBeFalsy();
});

test('a player who orders a unit into shelled ground has it wait at the near edge, not behind it', () => {
  const { s, zone } = shelled();
  const tank = field(s, 0, { type: 'vehicle', role: 'tank', x: CENTER.x - 500 });
  tank.commandActive = true;
  routeTo(s, tank, { x: CENTER.x + 10, y: CENTER.y });
  watch(s, 0, 1);
  expect(tank.reaction).toMatchObject({ hazard: true, travelling: true, waiting: true });
  expect(tank.goal.x).toBeGreaterThan(tank.x);
  expect(tank.hazardPassThrough).toBe(zone.id);
  // The zone he was ordered into is marked as one to pass through, and the obstacles leave out
  // that id. Otherwise no route could lead to his goal.
  expect(hazardObstacles(s, tank)).toEqual([]);
});

test('a formation gathers again once nobody has had to run for two seconds', () => {
  const { s } = shelled({ expiresAt: 1.5 });
  const f = s.formations[0];
  const soldier = field(s, 0, { formationId: f.id });
  const regrouped: number[] = [];
  const watched = { ...api, regroup: (state: BattleState) => regrouped.push(state.elapsed) };
  for (s.elapsed = 0; s.elapsed < 6; s.elapsed += 0.1) {
    // Nothing in this loop ends an escape, so the test does it once the zone has expired; a member
    // with a hazard reaction would hold up the regrouping.
    if (s.elapsed > 1.6) soldier.reaction = null;
    watchHazards(s, watched);
  }
  // Only one call in six seconds, since regrouping clears the mark that asks for it.
  expect(regrouped).toHaveLength(1);
  expect(regrouped[0]).toBeGreaterThan((f.lastHazardAt ?? 0) + 2);
  expect(f.hazardDisturbed).toBe(false);
});
