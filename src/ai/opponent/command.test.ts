/*
 * Checks when the computer's command plans for its groups, where its artillery zones lie and which
 * launchers fire. Each test builds a small match for one persona, places actors, sets the clock by
 * hand and calls commandForces. The results are read from the battle state and from the calls that
 * the recording table has noted.
 */
import { expect, test } from 'vitest';
import { opponentApi } from '../../battle/serviceTables';
import { emptyMatch, field } from '../../battle/testing/smallMatch';
import type { Actor, ActorData, Area, BattleState } from '../../records/battleTypes';
import { commandForces } from './command';

interface Calls {
  plans: { id: string; level: number; spotted: number }[];
  salvos: Area[];
}

/** The battle's operations, with plans and salvos only written down. */
function recorded() {
  const calls: Calls = { plans: [], salvos: [] };
  // The rest of the table stays real, so random draws, base positions and radii are those of the
  // battle.
  const api = {
    ...opponentApi,
    planGroup: (_s: BattleState, { id }: { id: string }, level: number, { length }: readonly Actor[]) => {
      calls.plans.push({ id, level, spotted: length });
    },
    startRocketSalvo: (_s: BattleState, _launcher: Actor, area: Area) => {
      calls.salvos.push(area);
      return true;
    },
  };
  return { api, calls };
}

function against(opponentPersona: string): BattleState {
  const s = emptyMatch();
  s.opponentPersona = opponentPersona;
  return s;
}

/**
 * Being on side 0 and known to the enemy is what gets an actor into the spotted list. The position
 * comes last, so it wins over the data.
 */
function spot(s: BattleState, x: number, y: number, data: Partial<ActorData> = {}): Actor {
  return field(s, 0, { ...data, x, y, enemyKnown: true });
}

test('each group plans at the pace of the persona, all with what its side has seen', () => {
  const s = against('疯子');
  const { api, calls } = recorded();
  s.enemyGroups = [0, 1].map((number) => ({ id: `enemy_group_${number}`, number, nextOrder: 0, goal: null }));
  // At time 0 this group isn't due yet, so just the first one plans. The second actor below isn't
  // known to the enemy, which leaves one spotted.
  s.enemyGroups[1].nextOrder = 1;
  spot(s, 2000, 1000);
  field(s, 0);
  commandForces(s, api);
  expect(calls.plans).toEqual([{ id: 'enemy_group_0', level: 5, spotted: 1 }]);
  expect(s.enemyGroups[0].nextOrder).toBeGreaterThanOrEqual(2.5);
  expect(s.enemyGroups[0].nextOrder).toBeLessThan(3.5);
});

test('a computer that is switched off does nothing', () => {
  const s = against('疯子');
  const { api } = recorded();
  spot(s, 2000, 1000);
  s.aiEnabled = false;
  // This mission ran out at 1 and the clock says 5, so a computer at work would switch it off.
  s.enemyFireMission = { enabled: true, zones: [], expiresAt: 1 };
  s.elapsed = 5;
  commandForces(s, api);
  expect(s.enemyFireMission.enabled).toBe(true);
  expect(s.nextEnemyFirePlan).toBeUndefined();
});

test('artillery fires for a while, until the next fire plan', () => {
  const s = against('一根筋');
  const { api } = recorded();
  spot(s, 2000, 1000);
  spot(s, 2600, 1000, { type: 'aircraft' });
  spot(s, 2300, 1000);
  // The period is 40 seconds and the duration 8: the plan made at 0 fires until just before 8, and
  // the next one is due at 40.
  const enabledAt = [0, 7.9, 8, 39.9, 40].map((time) => {
    s.elapsed = time;
    commandForces(s, api);
    return s.enemyFireMission.enabled;
  });
  expect(enabledAt).toEqual([true, true, false, false, true]);
  // The aircraft is left out, and of the other two the one at 2300 is nearer to the computer's
  // base. Without a barrage all three zones fall on the same point.
  const zone = { x: 2300, y: 1000, radius: api.ARTILLERY_RADIUS };
  expect(s.enemyFireMission.zones).toEqual([zone, zone, zone]);
});

test.each([
  ['eight stand apart', 0, 0, false],
  ['one of the densest is marching', 0, 1, true],
  ['five stand together', 4, 0, true],
])('the patient persona holds its fire unless there is a crowd or a march: %s', (_, crowd, moving, fires) => {
  const s = against('恶狠狠');
  // Cells are 300 wide, so each of the eight has one to itself. The extra four join the first
  // cell, which makes five, just enough for a crowd.
  for (let i = 0; i < 8; i++) spot(s, 1050 + 300 * i, 1000);
  for (let i = 0; i < crowd; i++) spot(s, 1060 + i, 1000);
  // With all cells equal the one met first counts as densest, so the marching actor has to be the
  // first one placed.
  if (moving) s.units[0].commandActive = true;
  commandForces(s, recorded().api);
  expect(s.enemyFireMission.enabled).toBe(fires);
});

test('the fiercest persona lays three zones across the way to the barracks, by turns farther on', () => {
  const s = against('疯子');
  const { api, calls } = recorded();
  spot(s, 2000, 1000);
  spot(s, 1900, 1050);
  const launcher = field(s, 1, { type: 'rocket', role: undefined, x: 4000, supportStage: 'ready' });
  commandForces(s, api);
  const [above, middle, below] = s.enemyFireMission.zones;
  // Both actors share a cell, and the centre is the mean of their positions: (2000 + 1900) / 2 and
  // (1000 + 1050) / 2.
  expect(middle).toMatchObject({ x: 1950, y: 1025 });
  expect(Math.hypot(above.x - middle.x, above.y - middle.y)).toBeCloseTo(1.3 * api.ARTILLERY_RADIUS);
  expect(Math.hypot(above.x - below.x, above.y - below.y)).toBeCloseTo(2.6 * api.ARTILLERY_RADIUS);
  expect(calls.salvos).toEqual([{ x: 1950, y: 1025, radius: api.ROCKET_RADIUS }]);

  // At 24 a new plan is due and the depth changes for the first time, moving the barrage 180
  // towards the other base. The launcher is ready only at 25, so it adds no second salvo.
  s.elapsed = 24;
  launcher.readyAt = 25;
  commandForces(s, api);
  expect(s.enemyFireMission.zones[1].x).toBeLessThan(1950 - 170);
  expect(calls.salvos).toHaveLength(1);
});

test('milder personas draw a target for each launcher that is ready', () => {
  const s = against('小可爱');
  const { api, calls } = recorded();
  spot(s, 2000, 1000);
  for (let i = 0; i < 3; i++) field(s, 1, { type: 'rocket', x: 4000, supportStage: 'ready' });
  // A launcher with a reaction is passed over, which leaves two of the three.
  s.enemies[1].reaction = { until: 9, resumeGoal: { x: 0, y: 0 } };
  // Kept from before the call, because each drawn aim moves the random state on; a persona that
  // concentrates its fire would aim without a draw.
  const { randomState } = s;
  commandForces(s, api);
  expect(calls.salvos).toHaveLength(2);
  expect(s.randomState).not.toBe(randomState);
});
