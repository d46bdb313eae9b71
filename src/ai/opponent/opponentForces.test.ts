/*
 * Plays the right side on an empty match: opening regiments, waves, marching orders and the
 * sharing out of soldiers. Every test starts from opposed(), directly or through sharedSide(),
 * which cuts the side down to one regiment and two owners. Many checks lean on the order of
 * s.enemies: a regiment appends its ten vehicles before its fifty soldiers, and a wave is appended
 * behind what was there, so indexes and slices pick out known units.
 */
import { expect, test } from 'vitest';
import { opponentApi } from '../../battle/serviceTables';
import { openedBattle } from '../../battle/testing/openedBattle';
import { emptyMatch } from '../../battle/testing/smallMatch';
import type { Actor, BattleState, Formation } from '../../records/battleTypes';
import { WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { commandForces } from './command';
import { fieldForces } from './openingForces';
import { rebalance } from './rebalance';
import { bringWave } from './waves';

const api = opponentApi;

function opposed(): BattleState {
  const s = emptyMatch();
  s.enemyFaction = 'usa';
  // The slot is occupied, so the first test can tell that the mirrored slot gets a scout of its
  // own rather than this id.
  s.scoutSlots = [{ id: 'sector', x: 1200, y: 900, scoutId: 'somebody' }];
  fieldForces(s, api);
  return s;
}

function membersOf(s: BattleState, groupId: string): Actor[] {
  return s.enemies.filter(({ formationId, alive }) => formationId === groupId && alive);
}

test('the computer fields five regiments of ten vehicles with five soldiers each, and scouts like the player', () => {
  const s = opposed();
  expect(s.enemyGroups.map(({ id }) => membersOf(s, id).length)).toEqual([60, 60, 60, 60, 60]);
  // Index 9 is the last vehicle, in the second column and fifth row, hence 105 back and 4 * 43
  // down. Index 10 is the first soldier, whose slot 0 gives an offset of 11 * (0 - 1) = -11.
  const [heavy, , , , , , , , , recon, soldier] = s.enemies;
  expect(heavy).toMatchObject({ role: 'heavy', x: WIDTH - 700, y: 290, heading: Math.PI, team: 1 });
  expect(recon).toMatchObject({ role: 'recon_vehicle', x: heavy.x - 105, y: heavy.y + 4 * 43 });
  expect(soldier).toMatchObject({ escortId: heavy.id, escortSlot: 0, x: heavy.x + 27, y: heavy.y - 11 });
  expect(s.enemies[s.enemies.length - 1].escortSlot).toBe(4);

  const [slot] = s.enemyScoutSlots;
  // The mirrored point is moved to the nearest one that infantry can use, so it may lie a little
  // off the exact mirror image.
  expect(Math.abs(slot.x - (WIDTH - 1200))).toBeLessThan(30);
  expect(s.scouts.map(({ id, team }) => ({ id, team }))).toEqual([{ id: slot.scoutId, team: 1 }]);
});

test('a wave goes to the two weakest groups, the earlier ones first, and has everybody plan anew', () => {
  const s = opposed();
  // With 58 left this group is the weakest. The other four tie at 60 and the sort is stable, so
  // group 0 comes second: 58 + 60 = 118 and 60 + 60 = 120.
  for (const a of membersOf(s, 'enemy_group_3').slice(0, 2)) a.alive = false;
  for (const group of s.enemyGroups) group.nextOrder = 99;
  expect(bringWave(s, api)).toBe(true);
  expect(s.enemyGroups.map(({ id }) => membersOf(s, id).length)).toEqual([120, 60, 60, 118, 60]);
  expect(s.enemyGroups.map(({ nextOrder }) => nextOrder)).toEqual([0, 0, 0, 0, 0]);
  expect(s.enemyBatchId).toBe(1);
});

// With no group left bringWave creates one; with a single group the second regiment falls back to
// the weakest as well. Both ways 120 units end up in one group.
test.each([0, 1])('a computer that has taken over %i regiments gets whole waves too', (count) => {
  const s = opposed();
  s.enemyGroups.length = count;
  s.enemies = [];
  bringWave(s, api);
  expect(s.enemyGroups.map(({ id }) => membersOf(s, id).length)).toEqual([120]);
});

test('a regiment marches off as it stands, its soldiers behind their vehicles', () => {
  const s = opposed();
  commandForces(s, api);
  const [vehicle] = s.enemies;
  const escort = s.enemies.find(({ escortId }) => escortId === vehicle.id);
  expect(s.enemyGroups[0].task).toBe('rush');
  // The regiment faces left with a heading of Math.PI, so behind a vehicle means a larger x.
  expect((escort?.formationStation?.x ?? 0) - (vehicle.formationStation?.x ?? 0)).toBeGreaterThan(20);
});

test('a wave is called to its group that keeps to its plan, and the others make room for it', () => {
  const s = opposed();
  s.opponentPersona = '小可爱';
  // Stations are noted before the wave, because the second round of planning may write new ones.
  commandForces(s, api);
  const veterans = membersOf(s, 'enemy_group_0');
  const before = veterans.map(({ formationStation }) => formationStation ?? { x: 0, y: 0 });
  // It holds the place that it was sent to.
  Object.assign(s.enemyGroups[0], { stage: 'defend_hold', hold: true });
  // All groups tie at 60, so the first regiment goes to group 0, the one that holds.
  bringWave(s, api);
  commandForces(s, api);
  veterans.forEach(({ goal }, i) => {
    expect(Math.hypot(goal.x - before[i].x, goal.y - before[i].y)).toBeLessThan(80);
  });
  const arrivals = membersOf(s, 'enemy_group_0').slice(veterans.length);
  expect(arrivals).toHaveLength(60);
  const { x, y } = (s.enemyGroups[0] as Formation).goal ?? { x: 0, y: 0 };
  for (const { goal } of arrivals) expect(Math.hypot(goal.x - x, goal.y - y)).toBeLessThan(300);
});

test('a side that gets no more supply gets no wave', () => {
  const s = opposed();
  // Waves are counted in modernBatches only in this era, so the limit of one is used up by the
  // first call and the second returns false.
  s.eraChoices = ['2030', '2030'];
  s.deploymentLimits.modernWaves = 1;
  s.pendingEnemyReinforcement = true;
  const before = s.enemies.length;
  expect([bringWave(s, api), bringWave(s, api)]).toEqual([true, false]);
  expect(s.modernBatches[1]).toBe(1);
  expect(s.pendingEnemyReinforcement).toBe(false);
  // Support guns that came with the wave are left out of the count; 120 more means exactly one
  // wave of two regiments.
  expect(s.enemies.filter(({ type }) => type === 'vehicle' || type === 'infantry').length).toBe(before + 120);
});

test('soldiers are shared out among the vehicles that are left, and follow nobody when none is', () => {
  const s = opposed();
  const [first, second] = s.enemyGroups.map(({ id }) => membersOf(s, id));
  // Two vehicles remain, so soldiers 0, 1 and 2 go to vehicles 0, 1 and 0 again, and the third
  // takes slot floor(2 / 2) = 1.
  for (const vehicle of first.slice(2, 10)) vehicle.alive = false;
  for (const vehicle of second.slice(0, 10)) vehicle.alive = false;
  rebalance(s);
  const pairs = (soldiers: Actor[]) => soldiers.map(({ escortId, escortSlot }) => [escortId, escortSlot]);
  expect(pairs(first.slice(10, 13))).toEqual([
    [first[0].id, 0],
    [first[1].id, 0],
    [first[0].id, 1],
  ]);
  expect(pairs(second.slice(10, 12))).toEqual([
    [null, 0],
    [null, 0],
  ]);
});

/** Two people hold the right side; the first one has a regiment left, the second one an empty formation. */
function sharedSide(): BattleState {
  const s = opposed();
  const [f] = openedBattle(1).formations;
  // Cloned for each formation, so that the two don't share nested objects of the model.
  const formation = (fields: Partial<Formation>): Formation => ({ ...structuredClone(f), ...fields });
  // bringWave takes the path for people only with the computer off, a networkFactionState and an
  // array of enemy formations; all three are set here.
  s.aiEnabled = false;
  s.networkFactionState = { cursors: {} };
  s.networkRoster = [
    { player: 'ann', team: 1, faction: 'soviet' },
    { player: 'bob', team: 1, faction: 'europe' },
  ];
  s.networkEnemyFormations = [
    formation({
      id: 'enemy_group_0',
      number: 1,
      networkOwner: 'ann',
      goal: { x: 3000, y: 800 },
      personalControl: true,
      personalPlan: { signature: 'running', anchor: { x: 0, y: 0 }, stage: 1, at: 0 },
    }),
    formation({ id: 'empty', number: 2, networkOwner: 'bob' }),
  ];
  s.enemies = s.enemies.filter(({ formationId }) => formationId === 'enemy_group_0');
  for (const a of s.enemies) a.networkOwner = 'ann';
  return s;
}

test('people who hold the right side share a wave: it follows their formations, or fills an empty one', () => {
  const s = sharedSide();
  const before = new Set(s.enemies);
  expect(bringWave(s, api)).toBe(true);
  const arrivals = s.enemies.filter((a) => !before.has(a) && (a.type === 'vehicle' || a.type === 'infantry'));
  const ofAnn = arrivals.filter(({ networkOwner }) => networkOwner === 'ann');
  const ofBob = arrivals.filter(({ networkOwner }) => networkOwner === 'bob');
  expect([ofAnn.length, ofBob.length]).toEqual([60, 60]);

  // The two existing formations keep their places and the new one is pushed behind them. Only Ann
  // needs one, as Bob's share fills his empty formation, so its suffix is 0.
  const arriving = s.networkEnemyFormations?.[2];
  expect(arriving).toMatchObject({
    id: 'arrival_enemy_1970_1_owner_0',
    networkOwner: 'ann',
    incoming: true,
    reinforcementTargetId: 'enemy_group_0',
    goal: { x: 3000, y: 800 },
    personalControl: false,
    personalPlan: null,
  });
  for (const a of ofAnn) {
    expect(a).toMatchObject({ faction: 'soviet', formationId: arriving?.id, reinforcementJoining: true });
  }
  for (const a of ofBob) expect(a).toMatchObject({ faction: 'europe', formationId: 'empty' });
  expect(ofBob.some((a) => a.reinforcementJoining)).toBe(false);
  expect(s.networkEnemyFormations).toHaveLength(3);
});
