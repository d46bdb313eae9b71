/*
 * Checks which targets a machine picks from the list of a tick. A case builds a squad in an empty
 * match, sets candidates at known distances from it, files them with `findMachineTargets` and asks
 * the pickers what they return. The filed lists belong to one tick, so a candidate that moves
 * afterwards has to be reported with `stir` before the next question. Most distances sit around
 * the 500 that brings a faction's machine into action and the 700 at which its band ends.
 */
import { expect, test } from 'vitest';
import { machineSquad } from '../../battle/testing/machineSquad';
import { emptyMatch } from '../../battle/testing/smallMatch';
import type { BattleState, FactionId, Team } from '../../records/battleTypes';
import { squaredDistance } from '../../rules/distances';
import type { ShotTarget } from '../battleServices';
import type { Machine } from './machineCatalogue';
import {
  bombTarget,
  findMachineTargets,
  firstTarget,
  hasTarget,
  motoTarget,
  nearTargets,
  patrolTargets,
} from './machineTargets';
import { machineTargetable, stir } from './sightedTargets';

const PLACE = { x: 2200, y: 1200 };

/**
 * Slot 0 is the drone, 1 and 2 are dogs, and the default 3 is the faction's own machine.
 */
function machineOf(faction: FactionId, slot = 3): { s: BattleState; machine: Machine } {
  const s = emptyMatch();
  return { s, machine: machineSquad(s, 0, faction, PLACE).machines[slot] };
}

/**
 * `data` comes last, so an explicit `alive: undefined` replaces the default and files the entry as
 * a site, not as an actor.
 */
function at(id: string, away: number, data: Partial<ShotTarget> = {}): ShotTarget {
  return { id, x: PLACE.x + away, y: PLACE.y, team: 1, known: true, alive: true, ...data };
}

function ids(list: readonly ShotTarget[]): string[] {
  return list.map((target) => target.id);
}

/**
 * Revealed until 5 while the clock stands at 5: the last moment already counts as hidden. At 400
 * it would otherwise trigger the machine.
 */
const hidden = at('a', 400, { modernRole: 'helicopter', revealedUntil: 5 });

// A target at 600 alone starts nothing, because something must first come within 500. One at 450
// does, but is itself too close, so the shot goes to the one at 650. Equal distances keep the
// order of the candidates.
test.each<[string, FactionId, ShotTarget[], string[]]>([
  ['nothing close enough to open fire', 'china', [at('a', 600)], []],
  ['only the distant ones', 'china', [at('a', 450), at('b', 650)], ['b']],
  ['both ends of the band', 'china', [at('a', 700), at('b', 500)], ['b', 'a']],
  ['the first of two at one distance', 'china', [at('a', 500), at('b', -600), at('c', 600)], ['a', 'b', 'c']],
  ['a soldier at the feet of a shield car', 'middle_east', [at('a', 60), at('b', 550)], []],
  ['a tank beside a shield car', 'middle_east', [at('a', 60, { type: 'vehicle' }), at('b', 550)], ['b']],
  ['out of a shield car’s range', 'middle_east', [at('a', 100), at('b', 650)], []],
  ['a hidden helicopter', 'china', [hidden, at('b', 600)], []],
])('targets: %s', (_case, faction, candidates, near) => {
  const { s, machine } = machineOf(faction);
  s.elapsed = 5;
  const targets = findMachineTargets(s, candidates);
  expect(firstTarget(machine, targets, machine.attackRange, true)?.id).toBe(near[0]);
  // The other two pickers don't apply the blind spot of a shield car, so they would answer
  // differently for the soldier at 60.
  if (faction !== 'china') return;
  expect(ids(nearTargets(machine, machine, targets))).toEqual(near);
  expect(hasTarget(machine, targets, machine.attackRange)).toBe(near.length > 0);
});

test('a dog sees its nearest target only', () => {
  const { s, machine: dog } = machineOf('china', 1);
  const targets = findMachineTargets(s, [at('a', 540), at('b', 200), at('c', 560)]);
  expect(firstTarget(dog, targets, dog.attackRange, true)?.id).toBe('b');
});

test('machines that act later in a tick see who has hopped, and who has fired from hiding', () => {
  const { s, machine } = machineOf('china');
  const { machines } = machineSquad(s, 1, 'europe', { x: PLACE.x + 800, y: PLACE.y });
  const helicopter = machines[3];
  const frog = machines[4];
  // Ten units beyond the band, so that only the target at 400 is in reach, and that one merely
  // triggers.
  for (const a of [helicopter, frog]) Object.assign(a, { x: PLACE.x + 710, y: PLACE.y, known: true });
  const targets = findMachineTargets(s, [at('a', 400), frog, helicopter]);
  const near = () => ids(nearTargets(machine, machine, targets));
  expect(near()).toEqual([]);
  frog.x -= 20;
  // The third argument is the place before the hop: 710 away, now 690.
  stir(targets[0].all, frog, { x: frog.x + 20, y: frog.y });
  expect(near()).toEqual([frog.id]);
  helicopter.x -= 30;
  helicopter.revealedUntil = 9;
  stir(targets[0].all, helicopter, helicopter);
  expect(near()).toEqual([helicopter.id, frog.id]);
});

test('one scan finds what sorting, filtering and the two distances find one after the other', () => {
  const { s, machine } = machineOf('china');
  const candidates: ShotTarget[] = [];
  for (let i = 0; i < 400; i++) {
    // A coarse raster, so that many are equally far away.
    const x = PLACE.x + 50 * ((i * 37) % 41) - 1000;
    const y = PLACE.y + 50 * ((i * 23) % 43) - 1050;
    // Multiples of 3 are unknown, of 5 dead and of 7 on the machine's own side. `alive` is a
    // boolean throughout, so none is filed as a site.
    candidates.push({ id: `${i}`, x, y, known: i % 3 > 0, team: i % 7 ? 1 : 0, alive: i % 5 > 0 });
  }
  const inRange = candidates
    .filter((target) => target.team === 1 && target.known && machineTargetable(s, target))
    .map((target) => ({ target, away: squaredDistance(target, machine) }))
    .filter(({ away }) => away <= 700 ** 2)
    .sort((a, b) => a.away - b.away);
  // This leaves out the trigger, which holds because the raster also has targets closer than 500.
  // The stable sort keeps equals in list order.
  const expected = inRange.filter(({ away }) => away >= 500 ** 2).map(({ target }) => target);
  const targets = findMachineTargets(s, candidates);
  // Keeps the comparison from passing on an empty or tiny list.
  expect(expected.length).toBeGreaterThan(20);
  expect(nearTargets(machine, machine, targets)).toEqual(expected.slice(0, 5));
  expect(firstTarget(machine, targets, 700, true)).toBe(expected[0]);
});

test('each side aims at what it knows of the other; strongpoints are the right side’s', () => {
  const s = emptyMatch();
  const targets = findMachineTargets(s, [
    at('unseen', 1, { known: false, enemyKnown: true }),
    at('hidden', 2, { team: 0 }),
    at('strongpoint', 3, { team: undefined, alive: undefined }),
    at('own', 4, { team: 0, enemyKnown: true }),
  ]);
  const firstOf = (team: Team) => {
    // A dog has no minimum distance, so a wrongly listed entry at 1 or 2 would win over the right
    // one at 3 or 4.
    const dog = machineSquad(s, team, 'china', PLACE).machines[1];
    return firstTarget(dog, targets, dog.attackRange, true)?.id;
  };
  expect(firstOf(0)).toBe('strongpoint');
  expect(firstOf(1)).toBe('own');
});

test('a drone would rather bomb a distant laboratory than a vehicle under it, and soldiers never', () => {
  const { s, machine: drone } = machineOf('china', 0);
  const tank = at('tank', 100, { type: 'vehicle' });
  const soldier = at('soldier', 10, { type: 'infantry' });
  const bombs = (...list: ShotTarget[]) => bombTarget(drone, findMachineTargets(s, list), 1000)?.id;
  expect(bombs(soldier, tank, at('lab_a', 900, { labId: 'a', alive: undefined }))).toBe('lab_a');
  // At 1001 the laboratory is just outside the search range of 1000, which leaves the vehicle.
  expect(bombs(soldier, tank, at('lab_a', 1001, { labId: 'a', alive: undefined }))).toBe('tank');
  expect(bombs(soldier)).toBeUndefined();
});

test('a moto spreads the rounds of a magazine and only fires at distant targets', () => {
  const { machine: moto } = machineOf('india');
  const pair = [at('a', 500), at('b', 600)];
  moto.machineAmmo = 1;
  moto.motoFiredTargets = ['a'];
  expect(motoTarget(moto, pair)?.id).toBe('b');
  expect(motoTarget(moto, [pair[0]])?.id).toBe('a');
  moto.motoFiredTargets = ['a', 'b'];
  // With several targets and each already fired at, the remaining round is held back.
  expect(motoTarget(moto, pair)).toBeNull();
  moto.machineAmmo = 0;
  // An empty magazine makes the earlier targets irrelevant, as the next shot starts a new one.
  expect(motoTarget(moto, pair)?.id).toBe('a');
  expect(ids(patrolTargets(moto, [at('near', 400), ...pair]))).toEqual(['a', 'b']);
});
