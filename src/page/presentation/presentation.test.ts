/*
 * Checks the helpers that turn a battle into what its viewer gets to see: sides and barracks, fog,
 * clock, regiments, opening camera and fire marks. Most cases take a fresh battle and change it in
 * place between expectations, so the order of the steps within a test matters. For the eastern
 * view one builder mixes the teams of the units and a second one flips the numbers on top of that.
 */
import { describe, expect, test } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { openedBattle } from '../../battle/testing/openedBattle';
import type { BattleEvent } from '../../records/battleEvents';
import type { Actor, BattleState, RosterMember, Team } from '../../records/battleTypes';
import { worldTeam } from '../../rules/worldTeam';
import { fireAreaFrame } from './fireAreaMarks';
import { fogMask, fogOwn, fogTeams, visibilityQuery } from './fogViews';
import { openingPoints, openingPose } from './openingTour';
import { placementContext } from './placementContext';
import {
  computerName,
  formationHighlighted,
  liveFormations,
  reinforcementBase,
  supplyRemaining,
  teams,
  viewerBases,
} from './viewerTeams';

/** A battle in which every second unit fights for the east. */
function mixedBattle(): BattleState {
  const s = openedBattle();
  s.units.forEach((unit, i) => {
    unit.team = i % 2 === 0 ? 0 : 1;
  });
  return s;
}

/** The same battle as a player on the east side gets it: his side is team 0, the places stay. */
function seenFromTheEast(): BattleState {
  const s = mixedBattle();
  // Only the team numbers are swapped, x and y stay, so the viewer's own barracks are now the
  // eastern ones. `network.team` has to agree, because it still tells the side once `bases` is
  // empty.
  for (const thing of [...s.actorIndex.values(), ...s.bases, ...s.research]) {
    thing.team = thing.team === 0 ? 1 : 0;
  }
  s.network = { player: 'east', team: 1 };
  return s;
}

describe('a player on the east side', () => {
  test('has his barracks in the east', () => {
    const s = seenFromTheEast();
    expect(worldTeam(s)).toBe(1);
    expect(viewerBases(s, M)[0]).toMatchObject({ team: 0, x: M.BASES[1].x });
    // Forces the fallback in `localBase`: team 0 ^ world team 1 picks `M.BASES[1]`, whose team is
    // then overwritten with 0.
    s.bases = [];
    expect(viewerBases(s, M)).toMatchObject([
      { ...M.BASES[1], team: 0 },
      { ...M.BASES[0], team: 1 },
    ]);
    expect(placementContext(() => s, M).BASES[1]).toMatchObject({ x: M.BASES[0].x, team: 1 });
  });

  test('sees what the east side sees', () => {
    const plain = mixedBattle();
    const turned = seenFromTheEast();
    const points = [...plain.actorIndex.values(), ...plain.research, ...plain.bases].map(({ x, y }) => ({
      x,
      y,
    }));
    const seen = points.map(visibilityQuery(turned, M));
    expect(seen).toEqual(points.map(M.visibilityQuery(plain, 1)));
    // Both answers must occur; if every point were visible, the equality above would prove nothing
    // about the side.
    expect(new Set(seen).size).toBe(2);
  });
});

describe('the fog of a replay', () => {
  function replay(replayFogMask: unknown, replayFogTeam?: Team): BattleState {
    return Object.assign(openedBattle(), { isReplay: true, replayFogMask, replayFogTeam });
  }

  // Value 1 hides by team 0's view, value 2 by team 1's, and 3 by both. Of 5 (binary 101) only the
  // low two bits count, which leaves 1. As 1.5 is no whole number, the team beside it decides:
  // team 1 gives mask 2.
  test.each([
    { set: [0], mask: 0, own: [true, true] },
    { set: [1], mask: 1, own: [true, false] },
    { set: [2], mask: 2, own: [false, true] },
    { set: [3], mask: 3, own: [false, false] },
    { set: [5], mask: 1, own: [true, false] },
    { set: [1.5, 1], mask: 2, own: [false, true] },
  ] as const)('$set', ({ set: [chosen, team], mask, own }) => {
    const s = replay(chosen, team);
    expect(fogMask(s)).toBe(mask);
    expect([fogOwn(s, { team: 0 }), fogOwn(s, { team: 1 })]).toEqual(own);
    expect(fogOwn(s, null)).toBe(mask === 0);
    const sees = visibilityQuery(s, M);
    const queries = fogTeams(s).map((side) => M.visibilityQuery(s, side));
    // Several sides intersect: a base shows only if each of them sees it. For an empty list
    // `every` answers true, so nothing is hidden.
    for (const base of s.bases) expect(sees(base)).toBe(queries.every((query) => query(base)));
  });

  test('takes the side from the barracks', () => {
    const s = replay(1);
    expect(worldTeam(s)).toBe(0);
    // `reverse` works in place, so the renumbering gives team 0 to the eastern barracks. A replay
    // without a roster then has to put the enemy's faction first, in the west.
    s.bases.reverse().forEach((base, team) => {
      base.team = team as Team;
    });
    expect(worldTeam(s)).toBe(1);
    expect(teams(s, 'usa', 'india')).toEqual([[{ faction: 'india' }], [{ faction: 'usa' }]]);
    s.bases = [];
    expect(worldTeam(s)).toBe(0);
  });
});

test('the clock shows who plays in the west and in the east', () => {
  const s = seenFromTheEast();
  expect(teams(s, 'usa', 'india')).toEqual([[{ faction: 'usa' }], [{ faction: 'india' }]]);
  const own: RosterMember = { player: 'east', team: 0, faction: 'usa' };
  s.networkRoster = [own];
  // The west is world team 0, and 0 ^ 1 = 1 matches nobody on the roster, so the computer fills
  // that side.
  expect(teams(s, 'usa', 'india')).toEqual([[{ faction: 'india', name: computerName(s) }], [own]]);
  own.connected = false;
  // A side whose members have all disconnected stays empty; the computer does not take it over.
  expect(teams(s, 'usa', 'india')[1]).toEqual([]);
});

// The first mean is 12.5 / 5 = 2.5, rounds to 3 and picks index 2. The other rows would reach -1
// and 8 and are held to 0 and 4.
test.each([
  { levels: [2, 2, 3, 3, 2.5], name: '一根筋' },
  { levels: [0, 0, 0, 0, 0], name: '小可爱' },
  { levels: [9, 9, 9, 9, 9], name: '疯子' },
])('a computer of levels $levels is called $name', ({ levels, name }) => {
  const [strategy, attack, defense, operation, decision] = levels;
  const aiProfile = { strategy, attack, defense, operation, decision };
  expect(computerName({ ...openedBattle(), opponentPersona: '疯了', aiProfile })).toBe(name);
});

test('counts the waves that are left', () => {
  const s = openedBattle();
  s.eraChoices = ['2030', '1970'];
  s.modernBatches = [5, 0];
  s.deploymentLimits.modernWaves = 3;
  // For 2030 the first entry of `modernBatches` counts, and 3 - 5 is held at 0; for 1970 `batchId`
  // counts, 3 - 1 = 2.
  expect(supplyRemaining(s)).toBe('0');
  s.eraChoices = ['1970', '1970'];
  s.batchId = 1;
  expect(supplyRemaining(s)).toBe('2');
  s.deploymentLimits.modernWaves = -1;
  expect(supplyRemaining(s)).toBe('无限');
});

test('follows the reinforcement of the viewer only', () => {
  const s = openedBattle();
  const arrival = { formationId: 'somebody_elses' } as BattleEvent<'reinforcement_arrived'>;
  expect(reinforcementBase(s, M, arrival)).toBe(s.bases[0]);
  s.network = { player: 'me' };
  // In a network battle the formation must be among the state's own; without a network any arrival
  // counts as the viewer's.
  expect(reinforcementBase(s, M, arrival)).toBeNull();
  expect(reinforcementBase(s, M, { ...arrival, formationId: s.formations[0].id })).toBe(s.bases[0]);
});

test('a chosen regiment shines up, its scouts and the fallen do not', () => {
  const s = openedBattle();
  const [f] = s.formations;
  const flash = { id: f.id, duration: 900, until: 1000 };
  const tank = s.units.find((u) => u.formationId === f.id && u.role === 'tank') as Actor;
  expect(formationHighlighted(tank, flash, null, 999)).toBe(true);
  expect(formationHighlighted(tank, flash, null, 1000)).toBe(false);
  expect(formationHighlighted(tank, flash, 'me', 0)).toBe(false);
  expect(formationHighlighted({ ...tank, networkOwner: 'me' }, flash, 'me', 0)).toBe(true);
  for (const change of [{ alive: false }, { role: 'recon_vehicle' }, { team: 1 }, { type: 'scout' }]) {
    expect(formationHighlighted({ ...tank, ...change } as Actor, flash, null, 0)).toBe(false);
  }
  // Both lists have to fall: one living autonomous member would keep the formation in the result.
  for (const u of [...s.units, ...s.autonomous]) if (u.formationId === f.id) u.alive = false;
  expect(liveFormations(s)).toEqual(s.formations.filter((other) => other !== f));
});

test.each([
  { at: 5, flat: false, pose: { zoom: 1, projection: 'orthographic', pitch: 90, done: false } },
  { at: 7.2, flat: false, pose: { projection: 'perspective', pitch: 90 } },
  { at: 12, flat: false, pose: { zoom: 2.2, projection: 'perspective', pitch: 90 } },
  { at: 15, flat: false, pose: { pitch: 20, yaw: 60, done: true } },
  { at: 15, flat: true, pose: { zoom: 2, projection: 'orthographic', done: true } },
])('the opening camera after $at s, flat: $flat', ({ at, flat, pose }) => {
  expect(openingPose({ x: 7, y: 8 }, at, true, flat)).toMatchObject({ x: 7, y: 8, ...pose });
});

test('shows where the regiments will stand that have a target', () => {
  const s = M.create(1);
  M.start(s, 5, 'china');
  expect(openingPoints(s, M)).toEqual([]);
  for (let i = 0; i < 3; i++) M.mapClick(s, 1500, 500 + 500 * i);
  const shown = new Set(openingPoints(s, M).map((point) => point.id));
  const formations = new Set(s.units.filter((u) => shown.has(u.id)).map((u) => u.formationId));
  expect(formations.size).toBe(3);
  // `networkOpening` takes precedence over the clicked points. Without protocol 2 its single
  // target serves all formations, so more places appear than for the three clicks.
  s.networkOpening = { remainingMs: 9000, target: { x: 1500, y: 1000 } };
  expect(openingPoints(s, M).length).toBeGreaterThan(shown.size);
  s.network = { spectator: true };
  expect(openingPoints(s, M)).toEqual([]);
});

// The age is counted back from a clock of 5000, so 1400 means `completedAt` 3600; null stands for
// a mark without a last shot.
test.each([
  { kind: 'rocket', age: null, frame: { color: '#ffd382', flash: 0, numberAlpha: 1, alpha: 1 } },
  { kind: 'rocket', age: 500, frame: { flash: 1, numberAlpha: 1, alpha: 1 } },
  { kind: 'rocket', age: 1400, frame: { flash: 0, numberAlpha: 0, alpha: 0.5 } },
  { kind: 'rocket', age: 3000, frame: { alpha: 0 } },
  { kind: 'artillery', age: 1400, frame: { color: '#ffe6a1', alpha: 0.65 } },
] as const)('a $kind mark $age ms after its last shot', ({ kind, age, frame }) => {
  expect(fireAreaFrame({ completedAt: age === null ? null : 5000 - age }, kind, 5000, true)).toMatchObject(
    frame,
  );
});
