/*
 * Checks when a free squad goes to help one that fights, where it is sent and what ends the help.
 * fight() sets up a fighter and a free tank in one formation, and play() advances the clock in
 * half seconds and calls supportFormations after each step. The routing stub only records points
 * and sets goals, so nobody moves by himself: a test puts the tank at its goal by hand before it
 * expects the next stage. The last test calls takePosition directly.
 */
import { describe, expect, test } from 'vitest';
import { coordinationTickApi } from '../../battle/serviceTables';
import { emptyMatch, field } from '../../battle/testing/smallMatch';
import type { Actor, BattleState, BattleSupport, Formation, Point } from '../../records/battleTypes';
import type { CoordinationTickApi } from '../battleServices';
import { takePosition } from './supportPositions';
import { cancelSupport, supportFormations } from './supportTick';

const CENTRE = { x: 2200, y: 1200 };

interface Fight {
  s: BattleState;
  f: Formation;
  /** Free, and 50 behind the one who fights. */
  tank: Actor;
  fighter: Actor;
  /**
   * Points passed to routeTo, in the order of the calls.
   */
  sent: Point[];
  api: CoordinationTickApi;
}

function fight(data: Partial<Formation> = {}): Fight {
  const s = emptyMatch();
  const f = { id: 'f', hold: true, stage: 'defend_hold', goal: null, ...data } as Formation;
  s.formations = [f];
  const shared = { type: 'vehicle', role: 'tank', formationId: f.id } as const;
  const fighter = field(s, 0, { ...shared, ...CENTRE });
  const tank = field(s, 0, { ...shared, x: CENTRE.x - 50, y: CENTRE.y + 30 });
  // The contact lies 500 to the right, so the front faces heading 0, and "behind" is a smaller x
  // in the expected goals.
  Object.assign(fighter, { lastCombatAt: 1000, lastCombatContact: { x: CENTRE.x + 500, y: CENTRE.y } });
  s.elapsed = 1000;
  const sent: Point[] = [];
  const api: CoordinationTickApi = {
    ...coordinationTickApi,
    // Returns the point unchanged, so expected positions can be exact and don't depend on the
    // terrain.
    nearest: (p) => p,
    routeTo(_s, a, p) {
      sent.push(p);
      a.goal = { x: p.x, y: p.y };
    },
  };
  return { s, f, tank, fighter, sent, api };
}

/** Whoever fights goes on fighting. */
function play({ s, fighter, api }: Fight, seconds: number): void {
  for (let i = 0; i < seconds * 2; i++) {
    s.elapsed += 0.5;
    // Keeps the fight fresh only while a time is set; a test ends the fight by clearing it.
    if (fighter.lastCombatAt) fighter.lastCombatAt = s.elapsed;
    supportFormations(s, api);
  }
}

describe('a squad that has been free for six seconds', () => {
  test('closes up behind those who fight, digs in there, and goes back when the fight is over', () => {
    const battle = fight();
    const { s, tank, fighter, sent } = battle;
    const before = { ...tank.goal };
    // Twelve ticks, the first at 1000.5 and the last at 1006, so only 5.5 seconds lie between
    // them. The next tick completes the six.
    play(battle, 6);
    expect(tank.battleSupport).toBeFalsy();
    play(battle, 0.5);
    const goal = { x: CENTRE.x - 80, y: CENTRE.y - 84 };
    expect(tank.battleSupport).toMatchObject({ mode: 'front_defense', goal, resume: before, heading: 0 });
    expect(sent).toEqual([goal]);
    expect(s.events.at(-1)).toMatchObject({ type: 'squad_support', unitId: tank.id, position: goal });
    Object.assign(tank, goal);
    play(battle, 0.5);
    expect(tank).toMatchObject({ stage: 'defend_hold', coverKind: 'fieldwork', defenseHeading: 0 });
    fighter.lastCombatAt = undefined;
    play(battle, 0.5);
    expect(tank.battleSupport).toBeNull();
    expect(sent.at(-1)).toEqual(before);
  });

  test('swings round by its wing point', () => {
    const battle = fight();
    const { tank, sent } = battle;
    // Standing 300 to the side instead of behind makes it a flank job. The tank goes first to the
    // wing point, 110 back and 170 out, and from there straight forward to 370, which is 130 short
    // of the contact.
    Object.assign(tank, { x: CENTRE.x, y: CENTRE.y - 300 });
    play(battle, 6.5);
    expect(tank.battleSupport).toMatchObject({ mode: 'left_flank', stage: 'wing' });
    expect(sent).toEqual([{ x: CENTRE.x - 110, y: CENTRE.y - 170 }]);
    Object.assign(tank, sent[0]);
    play(battle, 2);
    expect(sent.at(-1)).toEqual({ x: CENTRE.x + 370, y: CENTRE.y - 170 });
  });

  test('takes its escorts off their patrols, but no frog out of the air', () => {
    const battle = fight();
    const { s, tank } = battle;
    const escort = { formationId: 'f', escortId: tank.id, ...CENTRE };
    // An empty object is enough, since the test only asks whether this very reference is still
    // there.
    const machinePatrol = {} as Actor['machinePatrol'];
    const [scout, frog] = [0, 20].map((jumpHeight) => field(s, 0, { ...escort, jumpHeight, machinePatrol }));
    play(battle, 6.5);
    expect(scout.machinePatrol).toBeNull();
    expect(frog.machinePatrol).toBe(machinePatrol);
  });

  test.each<[string, Partial<Formation>, Partial<Actor>]>([
    ['whose formation shuns battle', { shape: '避战' }, {}],
    ['whose formation is still arriving', { incoming: true }, {}],
    ['whose formation gets away', { evading: true }, {}],
    ['whose formation regroups', { task: 'regroup' as Formation['task'] }, {}],
    ['under a tactic', { personalControl: true }, {}],
    ['on the way of an order', { explicit: true, hold: false }, {}],
    ['that lays a charge', {}, { demolition: {} as Actor['demolition'] }],
    [
      'ordered through danger',
      { hold: false, stage: 'rush', goal: { x: 0, y: 0 } },
      { explicitHazardOrder: true },
    ],
  ])('does not help: one %s', (_case, formation, unit) => {
    const battle = fight(formation);
    Object.assign(battle.tank, unit);
    // Forty ticks, far more than the thirteen after which the same tank helps when nothing stands
    // against it.
    play(battle, 20);
    expect(battle.tank.battleSupport).toBeFalsy();
  });
});

test('a squad in the line that gets into the fight itself stops where it is and keeps its place', () => {
  const battle = fight();
  const { s, tank } = battle;
  play(battle, 6.5);
  const job = tank.battleSupport;
  // Now the tank has a fight of its own while still on its way. Its path must be emptied, but the
  // job has to survive, or it would lose its place in the line.
  Object.assign(tank, { lastCombatAt: s.elapsed, path: [CENTRE], stage: 'advance' });
  play(battle, 0.5);
  expect(tank).toMatchObject({ battleSupport: job, path: [], stage: 'defend_hold' });
});

test('an order ends the help and keeps the squad free for six seconds before it may help again', () => {
  const battle = fight();
  const { s, tank } = battle;
  play(battle, 6.5);
  cancelSupport(tank, s.elapsed);
  expect(tank.battleSupport).toBeNull();
  // Cancelled at 1006.5, the tank is still without a job at 1018 and has one at 1018.5, twelve
  // seconds after the order: the pause and the usual six free seconds follow one another.
  play(battle, 11.5);
  expect(tank.battleSupport).toBeNull();
  play(battle, 0.5);
  expect(tank.battleSupport).toBeTruthy();
});

test('squads fill the rows behind the front and the places on its flanks one after the other', () => {
  const front = { center: { x: 0, y: 0 }, threat: { x: 500, y: 0 }, heading: 0 };
  const places = (mode: BattleSupport['mode'], taken: number) => {
    // The computed key comes last and replaces the zero of the mode under test.
    const counts = { front_defense: 0, left_flank: 0, right_flank: 0, [mode]: taken };
    const squad = {
      front_defense: { x: -50, y: 0 },
      left_flank: { x: 0, y: -50 },
      right_flank: { x: -30, y: 30 },
    };
    const position = takePosition(front, squad[mode], counts);
    expect(position.mode).toBe(mode);
    // takePosition counts the place as taken in the object that it was given, so squads placed
    // with the same counts get different places.
    expect(counts[mode]).toBe(taken + 1);
    return [position.goal.x, position.goal.y, position.wing.x, position.wing.y];
  };
  // The sixth place has the sideways offset of the first, -84, but lies 120 back instead of 80.
  // Goal and wing are equal here, as this mode needs no detour.
  expect(places('front_defense', 5)).toEqual([-120, -84, -120, -84]);
  expect(places('left_flank', 1)).toEqual([325, -170, -110, -170]);
  // The fourth place on a flank is level with the first again at 370, and 218 out instead of 170.
  expect(places('right_flank', 3)).toEqual([370, 218, -110, 218]);
});
