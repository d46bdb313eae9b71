/*
 * Checks what drawing an actor leaves in the batches, for the miniatures of the style "low" and
 * the blocks of "basic". The tables compare the names and counts of parts, while the later tests
 * read the matrix of a single instance. Drawing appends, so a test that draws repeatedly and reads
 * the first instance must first set the counts to 0. Time passes only where a test sets s.elapsed.
 */
import { Matrix4, Vector3 } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { emptyMatch, field } from '../../battle/testing/smallMatch';
import type { RenderOptions } from '../../page/renderOptions';
import type { ActorData, BattleState } from '../../records/battleTypes';
import { weaponPose } from '../../rules/weapons/weaponPose';
import { OrvaneRiVoMiniatures } from '../models/miniatures';
import { unseenUnits, written } from '../testing/unseenUnits';
import type { Units } from './units';

let s: BattleState;

// The tests change actors and the clock, so each one gets a match of its own.
beforeEach(() => {
  s = emptyMatch();
});

/** Draws one actor alone, and answers what he is made of. */
function parts(detail: RenderOptions['detail'], data: Partial<ActorData>, near = true): string {
  const units = unseenUnits({ detail });
  units.drawActor(Object.assign(field(s, 0), data), s, near);
  const named = Object.entries(written(units)).map(([key, count]) => {
    // Keeps the part and a final -far or -ghost, and drops what lies between: low-leg-x-far
    // becomes leg-far. Names without the prefix, such as body, pass unchanged.
    const part = key.replace(/^low-(\w+)-.*?(-far|-ghost|$)$/, '$1$2');
    return count === 1 ? part : `${part} ${count}`;
  });
  // The result is one string, so the tables also fix the order of the parts.
  return named.join(', ');
}

/**
 * What is passed in addition comes last and may replace the era or the role.
 */
const machine = (modernRole: ActorData['modernRole'], more: Partial<ActorData> = {}) => ({
  era: '2030' as const,
  modernRole,
  ...more,
});

// Some rows differ only in state: a shield without hit points loses its plate, a raised weapon
// brings out the crawler's gun, and a helicopter that is not revealed goes to the ghost batches.
test.each<[string, Partial<ActorData>, string]>([
  ['soldier', {}, 'torso, helmet, leg 2, weapon, armR, armL'],
  ['crouched soldier', { posture: 'crouched' }, 'crouched, helmet, weapon'],
  ['tank', { type: 'vehicle', role: 'tank' }, 'hull, turret, barrel, machineGun'],
  ['antitank vehicle', { type: 'vehicle', role: 'antitank_vehicle' }, 'hull, turret'],
  ['gun', { type: 'artillery' }, 'artillery, artilleryTurret, artilleryBarrel'],
  ['rocket launcher', { type: 'rocket' }, 'rocket'],
  ['frog', machine('frog'), 'frogBody, frogLeg 4'],
  ['crawler on the march', machine('crawler'), 'crawler'],
  ['crawler that fires', machine('crawler', { weaponRaised: { until: 1 } }), 'crawler, crawlerGun'],
  ['shield carrier', machine('shield'), 'shield, shieldPlate, machineGun'],
  ['one without its shield', machine('shield', { shieldHp: 0 }), 'shield, machineGun'],
  ['found helicopter', machine('helicopter', { flying: true, revealedUntil: 9 }), 'helicopter, rotor'],
  ['hidden helicopter', machine('helicopter', { flying: true }), 'helicopter-ghost, rotor-ghost'],
])('a miniature %s has its parts', (_name, data, expected) => {
  expect(parts('low', data)).toBe(expected);
});

// A soldier's three details are two legs and the weapon, so a prone one keeps only one. The tank
// of 2030 has the parts of a miniature even here, because renderActor sends vehicles of that era
// to drawLowActor.
test.each<[string, Partial<ActorData>, string]>([
  ['soldier', {}, 'body, detail 3, head'],
  ['prone soldier', { posture: 'prone' }, 'body, detail, head'],
  ['tank', { type: 'vehicle', role: 'tank' }, 'body 2, detail 4'],
  ['tank of 2030', { type: 'vehicle', role: 'tank', era: '2030' }, 'hull, turret, barrel, machineGun'],
  ['hidden helicopter', machine('helicopter', { flying: true }), 'ghostBody, ghostDetail'],
])('a %s of blocks has its parts', (_name, data, expected) => {
  expect(parts('basic', data)).toBe(expected);
});

test('a player’s own paint is on the body, not on the tracks', () => {
  const personalPaint = { colors: ['#aa0000', '#00aa00', '#0000aa'], pattern: 'stripe', accessories: {} };
  // The four details stay in the common batch, while hull and turret go to two batches of the
  // player's own.
  expect(parts('basic', { type: 'vehicle', role: 'tank', personalPaint })).toMatch(
    /^detail 4, personal-body-.*-hull, personal-body-[^,]*$/,
  );
});

// The miniature shrinks to two parts, but the blocks keep their number and only the head changes
// its batch.
test('from afar a soldier is one figure with his weapon', () => {
  expect(parts('low', {}, false)).toBe('personFar-far, weapon-far');
  expect(parts('basic', {}, false)).toBe('body, detail 3, headLow');
});

/** The first instance of a batch: where it stands, and how long its axes are. */
function instance(units: Units, key: string | RegExp): { place: Vector3; size: Vector3 } {
  // Emptied batches stay in the map, so the count is checked too. A plain string matches anywhere
  // in the name.
  const found = [...units.batches].find(([name, { count }]) => count > 0 && name.match(key));
  if (!found) throw new Error(`Nothing is written to ${key}`);
  // Reads the first sixteen numbers, which are the matrix of instance 0.
  const matrix = new Matrix4().fromArray(found[1].matrices);
  const place = new Vector3().setFromMatrixPosition(matrix);
  return { place, size: new Vector3().setFromMatrixScale(matrix) };
}

// The second row is the first times 0.4, the scale of a soldier made of blocks: 13 becomes 5.2,
// and 1.5 becomes 0.6. The ring has to shrink along with him.
test.each([
  ['low', 13, 1.5],
  ['basic', 5.2, 0.6],
] as const)('the ring around a chosen soldier fits his size in the style "%s"', (detail, radius, lift) => {
  // Without an end the strength stays at 1, however long the test takes.
  const flash = { id: 'formation_1', duration: 900, until: Number.POSITIVE_INFINITY };
  const units = unseenUnits({ detail }, () => flash);
  const soldier = field(s, 0, { formationId: flash.id, z: 7 });
  units.drawActor(soldier, s);
  // The gun has the same formation id, yet one ring is expected in all. ringStrength does not look
  // at the type, so formationHighlighted has to turn the gun down.
  units.drawActor(field(s, 0, { type: 'artillery', formationId: flash.id }), s);
  const { place, size } = instance(units, 'selectionRing');
  expect(written(units).selectionRing).toBe(1);
  expect(size.x).toBeCloseTo(radius, 5);
  expect(place.z).toBeCloseTo(soldier.z + lift, 4);
});

test('a frog squats while it marks its targets', () => {
  const units = unseenUnits();
  const frog = Object.assign(field(s, 0), machine('frog'));
  const height = () => {
    for (const batch of units.batches.values()) batch.count = 0;
    units.drawActor(frog, s);
    return instance(units, /frogBody/).size.z;
  };
  const standing = height();
  frog.machinePatrol = { mark: { ids: [], start: 0 } } as unknown as typeof frog.machinePatrol;
  // Compares with the standing height, so the test does not depend on the size of the model.
  expect(height() / standing).toBeCloseTo(0.5, 5);
});

test('a hit throws a soldier back, and he stands again soon after', () => {
  const units = unseenUnits();
  const soldier = field(s, 0, { hit: { time: 0, angle: 0, push: 13, tilt: 6 } });
  const shiftAt = (time: number) => {
    for (const batch of units.batches.values()) batch.count = 0;
    s.elapsed = time;
    units.drawActor(soldier, s);
    return instance(units, /torso/).place.x - soldier.x;
  };
  // With 0 digits the tolerance is half a unit around 8.71; the return to his place is checked far
  // more strictly.
  expect(shiftAt(0.07)).toBeCloseTo(0.67 * 13, 0);
  expect(shiftAt(0.75)).toBeCloseTo(0, 3);
});

test('a shot leaves the muzzle that is drawn, and a gun that drives up to its lost target sinks', () => {
  vi.stubGlobal('OrvaneRiVoMiniatures', OrvaneRiVoMiniatures);
  const units = unseenUnits();
  const tank = field(s, 0, { type: 'vehicle', role: 'heavy', faction: 'usa', era: '1970' });
  Object.assign(tank, { aimHeading: 0, aimUpdatedAt: 0, aimPoint: { x: tank.x + 60, y: tank.y, z: 90 } });
  const drawn = () => {
    units.drawActor(tank, s);
    return units.weaponPoses.get(tank)?.[0]?.pose;
  };
  // The rules work out where a shot starts, and the drawing must arrive at the same point.
  expect(drawn()?.muzzle).toEqual(weaponPose(tank, tank.aimPoint, units.T, 'cannon').muzzle);
  expect(drawn()?.pitch).toBeGreaterThan(0.5);
  s.elapsed = 5;
  // From 260 units away the old aim point still calls for a raised barrel. Back at 60 units the
  // barrel would point steeply up at a target that is long lost, so it has to lie level instead.
  tank.x -= 200;
  expect(drawn()?.pitch).toBeGreaterThan(0.2);
  tank.x += 200;
  expect(drawn()?.pitch).toBe(0);
});

test('a barrel slides back after a shot', () => {
  const units = unseenUnits();
  // With both headings at 0 the barrel lies along x, so the recoil can be read from x alone.
  const tank = field(s, 0, { type: 'vehicle', role: 'tank', heading: 0, aimHeading: 0 });
  const barrelAt = (time: number) => {
    for (const batch of units.batches.values()) batch.count = 0;
    s.elapsed = time;
    units.drawActor(tank, s);
    return instance(units, /barrel/).place.x;
  };
  const resting = barrelAt(0);
  // The shot falls at second 1: after 0.15 s the barrel is 2 units back, and after 0.31 s it is at
  // rest again.
  units.lowFireTimes.set(tank.id, 1);
  expect(barrelAt(1.15)).toBeCloseTo(resting - 2, 4);
  expect(barrelAt(1.31)).toBeCloseTo(resting, 4);
});
