/*
 * Checks single calculations about machines, without letting time run: what a soldier is turned
 * into, how exposed a machine is to shots, where its station lies, how fast its formation may go
 * and which shield stops a shot. Each test sets the few fields that matter by hand and compares
 * one result. Tables list the cases where rules compete or where a limit lies, so they also fix
 * which rule wins.
 */
import { describe, expect, test } from 'vitest';
import { machineSquad } from '../../battle/testing/machineSquad';
import { emptyMatch } from '../../battle/testing/smallMatch';
import type { Actor, FactionId, Projectile } from '../../records/battleTypes';
import { configureMachine } from './configureMachine';
import { exposure } from './exposure';
import { formationPace } from './formationPace';
import { home } from './machineRoutes';
import { interceptingShield } from './shieldIntercept';

const PLACE = { x: 2200, y: 1200 };

describe('a soldier of 2030 becomes', () => {
  // Just the listed fields are compared; others that configureMachine sets go unnoticed here.
  test.each<[number, FactionId, Partial<Actor>]>([
    [
      0,
      'middle_east',
      { modernRole: 'combat_drone', mobilityFactor: 3, flying: true, bombs: 1, shieldHp: 0 },
    ],
    [
      2,
      'middle_east',
      { modernRole: 'dog', mobilityFactor: 2, charges: 1, reloadSeconds: 1, maxShieldHp: 0 },
    ],
    [3, 'middle_east', { modernRole: 'shield', shieldHp: 1200, maxShieldHp: 1200, attackRange: 600 }],
    [3, 'india', { modernRole: 'moto', exoskeleton: true, hp: 800, charges: 0, bombs: 0 }],
    [9, 'soviet', { modernRole: 'crawler', reloadSeconds: 1 / 15, label: '战斗块', role: 'antitank' }],
    [4, 'europe', { modernRole: 'helicopter', flying: true, maxHp: 60, grenades: 0, moveSpeed: 34 }],
  ])('in place %i of %s', (slot, faction, machine) => {
    // Grenades and charges start above zero, so a 0 or 1 in the table shows that the value was
    // replaced and not merely absent.
    const soldier: Partial<Actor> = { type: 'infantry', era: '2030', faction, grenades: 6, charges: 2 };
    configureMachine(soldier, slot, 2);
    expect(soldier).toMatchObject(machine);
  });

  test('nothing else in 1970, and a tank stays a tank', () => {
    const rifleman: Partial<Actor> = { type: 'infantry', era: '1970', faction: 'china' };
    const tank: Partial<Actor> = { type: 'vehicle', era: '2030', faction: 'china' };
    for (const a of [rifleman, tank]) {
      // The soldier is changed in place, so the comparison needs a copy taken before.
      const before = { ...a };
      configureMachine(a, 3);
      expect(a).toEqual(before);
    }
  });
});

// States overlap, and the table fixes their order: a frog that is both prone and in the air counts
// as in the air, 0.05 and not 0.08, but one about to fire has 0.15 even with height. Once its
// missiles are out, that rises to 0.25.
test.each<[string, FactionId, number, Partial<Actor>, number]>([
  [
    'a frog about to fire',
    'usa',
    3,
    { machinePatrol: job({ mark: { ids: [], start: 0 } }), jumpHeight: 9 },
    0.15,
  ],
  ['a frog in the air', 'usa', 3, { jumpHeight: 9, posture: 'prone' }, 0.05],
  ['a frog lying down', 'usa', 3, { posture: 'prone' }, 0.08],
  ['a frog between two hops', 'usa', 3, { machinePatrol: job({ stage: 'outbound' }) }, 0.05],
  [
    'a frog whose missiles are out',
    'usa',
    3,
    { machinePatrol: job({ mark: { ids: [], start: 0 }, marked: true }) },
    0.25,
  ],
  ['a crawler lying down', 'soviet', 3, { posture: 'prone' }, 0.15],
  ['a drone with its bomb', 'china', 0, { bombRun: true }, 0.15],
  ['a drone', 'china', 0, {}, 0.6],
])('shots at %s', (_case, faction, slot, data, factor) => {
  const machine = machineSquad(emptyMatch(), 0, faction, PLACE).machines[slot];
  expect(exposure(Object.assign(machine, data))).toBe(factor);
});

/**
 * Must stay a function declaration: the table above calls it while the module loads, before this
 * point is reached. The given data come last and replace the defaults.
 */
function job(data: Partial<NonNullable<Actor['machinePatrol']>>): Actor['machinePatrol'] {
  return { stage: 'patrol', start: 0, heading: 0, reach: 300, target: PLACE, speed: 4, ...data };
}

test('the machines of a squad have their stations behind the vehicle', () => {
  // At the origin and heading along positive x, so a negative x is behind the vehicle.
  const vehicle = { x: 0, y: 0, heading: 0 };
  const places = (faction: FactionId) =>
    machineSquad(emptyMatch(), 0, faction, PLACE).machines.map((machine) => {
      const { x, y } = home(machine, vehicle);
      return [x, y];
    });
  expect(places('china')).toEqual([
    [-28, -24],
    [-20, -20],
    [-20, 20],
    [-42, -24],
    [-42, 0],
  ]);
  // A helicopter in slot 3 has the drone's station, not the one a ball has in the same slot.
  expect(places('europe')[3]).toEqual([-28, -24]);
});

describe('a machine', () => {
  test('keeps its vehicle’s pace except on patrol', () => {
    const s = emptyMatch();
    const { vehicle, machines } = machineSquad(s, 0, 'china', PLACE);
    const ball = machines[3];
    Object.assign(vehicle, { moveSpeed: 30, mobilityFactor: 1.2, pace: 0.5 });
    // The vehicle's speed, mobility and pace multiplied: 18.
    expect(formationPace(s, ball)).toBe(30 * 1.2 * 0.5);
    ball.machinePatrol = job({});
    // The rules outrank each other in turn: a patrol stops the pace, an order brings back the 18
    // despite the patrol, and an assault on armour stops it again despite the order.
    expect(formationPace(s, ball)).toBe(0);
    ball.commandActive = true;
    expect(formationPace(s, ball)).toBe(18);
    ball.armorAssault = { targetId: '', home: PLACE, nextRoute: 0, startedAt: null };
    expect(formationPace(s, ball)).toBe(0);
  });

  test('without a vehicle goes by itself, a drone no faster than the others', () => {
    const s = emptyMatch();
    const drone = machineSquad(s, 0, 'china', PLACE).machines[0];
    Object.assign(drone, { escortId: null, mobilityFactor: 1.5, stage: 'rush' });
    // The mobility factor of 1.5 must not show in the result.
    expect(formationPace(s, drone)).toBe(37);
  });

  test('on watch follows its vehicle as long as that drives', () => {
    const s = emptyMatch();
    const { vehicle, machines } = machineSquad(s, 0, 'middle_east', PLACE);
    machines[3].machinePatrol = job({});
    // A path with its index before the end means that the vehicle still drives; index 1 of one
    // point means it has arrived.
    vehicle.path = [PLACE];
    vehicle.pathIndex = 0;
    expect(formationPace(s, machines[3])).toBeGreaterThan(0);
    vehicle.pathIndex = 1;
    expect(formationPace(s, machines[3])).toBe(0);
  });
});

describe('a raised shield', () => {
  // Flies along y 1200 towards smaller x. A car at x 2200 with heading 0 faces the gun.
  const shot = { team: 1, kind: 'cannon', from: { x: 2500, y: 1200 }, target: { x: 2000, y: 1200 } };

  // A width of 45 is 22.5 to either side of the car: a shot 22.5 off its middle is stopped, one 23
  // off is not. The car at x 1990 stands 10 behind the target at 2000, so the shot ends before it.
  test.each<[string, Partial<Projectile>, Partial<Actor>, boolean]>([
    ['stops a shot in its way', {}, {}, true],
    ['is 45 wide', {}, { y: 1222.5 }, true],
    ['is no wider', {}, { y: 1223 }, false],
    ['protects only its front', {}, { shieldHeading: Math.PI }, false],
    ['lets shells pass', { kind: 'artillery' }, {}, false],
    ['lets its own side’s shots pass', { team: 0 }, {}, false],
    ['is of no use behind the target', {}, { x: 1990 }, false],
    ['is gone with its strength', {}, { shieldHp: 0 }, false],
  ])('%s', (_case, projectile, data, stops) => {
    const s = emptyMatch();
    const car = machineSquad(s, 0, 'middle_east', PLACE).machines[3];
    Object.assign(car, { ...PLACE, shieldActive: true, shieldHeading: 0 }, data);
    expect(interceptingShield(s, { ...shot, ...projectile } as Projectile, [car])).toBe(stops ? car : null);
  });

  test('stops the shot before the next one can', () => {
    const s = emptyMatch();
    const [behind, front] = machineSquad(s, 0, 'middle_east', PLACE).machines.slice(3);
    for (const car of [behind, front]) Object.assign(car, { shieldActive: true, shieldHeading: 0, y: 1200 });
    Object.assign(behind, { x: 2100 });
    // Nearer to the gun at 2500, so it is met first although it comes second in the list.
    Object.assign(front, { x: 2300 });
    expect(interceptingShield(s, shot as Projectile, [behind, front])).toBe(front);
    // On the way from 2500 to 2000 the front car stands at 0.4 of the flight and the rear one at
    // 0.8. With 0.5 given, the front one no longer counts.
    expect(interceptingShield(s, shot as Projectile, [behind, front], 1, 0.5)).toBe(behind);
  });
});
