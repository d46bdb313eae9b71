/*
 * Answers the name of a body part or weapon with rows of simple shapes, each row giving a shape, a
 * place, three sizes, a cover and, where needed, turns about x, y and z. The kind selects the
 * builder, and the look then decides the helmet and the weapon. Only the machine gun drops a row
 * from afar. Any other kind gives null, upon which partsOf goes on to the tanks.
 */
import type { ModelPart } from './covers';
import type { Appearance } from './modelTypes';
import { QUARTER_TURN, SIDES } from './partRows';

/** Fits the small arms, which every role may carry, and the limbs. `low`: for the atlas, coarser in two shapes. */
export function soldierParts(
  kind: string,
  look: Appearance,
  low: boolean,
  distant: boolean,
): ModelPart[] | null {
  switch (kind) {
    case 'machineGun':
      return machineGun(distant);
    case 'torso':
      // Every call hands out this same array, so callers must not change it.
      return TORSO;
    case 'helmet':
      return head(look);
    case 'leg':
      return leg(low);
    case 'arm':
    case 'armL':
      return arm(1, low);
    case 'armR':
      return arm(-1, low);
    case 'weapon':
      // The antitank role gets a launcher, every other role a rifle; both are longer with `low`.
      return look.role === 'antitank' ? launcher(low ? 10.7 : 7) : rifle(look.role, low);
    default:
      return null;
  }
}

function machineGun(distant: boolean): ModelPart[] {
  const gun: ModelPart[] = [
    ['disc', 4.5, 0, 0, 0.26, 0.26, 9, 'firearm', 0, QUARTER_TURN],
    ['box', 0.8, 0, 0, 2.8, 1.05, 1.05, 'firearm'],
  ];
  // The tube, centred at 4.5 and 9 long, runs from 0 to 9; only the box beside the receiver is
  // left out.
  return distant ? gun : [...gun, ['box', 0.3, 1, -0.2, 1.1, 1.2, 1.3, 'gun']];
}

/** From the waist. */
const TORSO: ModelPart[] = [
  ['brick', 0, 0, -1.35, 2, 2.65, 1.8, 'cloth'],
  ['brick', 0, 0, 0.5, 2.3, 3.35, 2.6, 'cloth'],
  ['brick', 0, 0, 1.85, 2.05, 3, 0.7, 'cloth'],
  ['brick', -1.5, 0, 0.25, 1.05, 2.5, 2.9, 'strap'],
  ['brick', 0.12, 0, -1.6, 2.3, 2.85, 0.42, 'firearm'],
  ...SIDES.map((s): ModelPart => ['brick', 1.15, 0.7 * s, -0.65, 0.5, 0.75, 0.9, 'cloth']),
  ...SIDES.map((s): ModelPart => ['brick', 1.13, 0.85 * s, 1, 0.22, 0.32, 1.9, 'strap']),
];

function head({ helmet }: Appearance): ModelPart[] {
  const parts: ModelPart[] = [
    ['disc', 0, 0, -1.4, 0.55, 0.58, 0.85, 'skin'],
    ['sphere', 0.12, 0, -0.15, 1.04, 1.12, 1.35, 'skin'],
    ['brick', -0.86, 0, -0.28, 0.48, 1.62, 1.1, 'hair'],
    ['dome', 0, 0, 0.4, 1.48, 1.53, helmet === 'highcut' ? 1 : 1.32, 'helmet'],
    ['brick', -0.96, 0, 0.13, 0.4, 1.75, 0.75, 'helmetEdge'],
  ];
  // The rim is a flat disc slightly wider than the dome, 1.57 against 1.48, so that it stands out
  // all round.
  if (helmet === 'rim' || helmet === 'm1') parts.push(['disc', 0.05, 0, 0.38, 1.57, 1.6, 0.16, 'helmetEdge']);
  return parts;
}

/** From the hip. */
function leg(low: boolean): ModelPart[] {
  return [
    [low ? 'box' : 'brick', 0, 0, -1.05, 1.28, 1.36, 2.25, 'cloth'],
    ['brick', 0.1, 0, -3, 1.13, 1.2, 2, 'cloth'],
    ['box', 0.48, 0, -4.13, 2.15, 1.36, 1.12, 'firearm'],
  ];
}

type Joint = readonly [x: number, y: number, z: number];

/** From the shoulder; both hands meet in front of the body. */
function arm(side: number, low: boolean): ModelPart[] {
  const shoulder: Joint = [0, 0, 0];
  const elbow: Joint = [0.55, -0.12 * side, -1.7];
  // The hand crosses to the other side of its shoulder, and the one of side 1 reaches further
  // forward, 3.5 against 1.8.
  const hand: Joint = [side > 0 ? 3.5 : 1.8, -1.7 * side, -0.45];
  return [
    limb(shoulder, elbow, 1.05),
    limb(elbow, hand, 0.85),
    [low ? 'joint' : 'sphere', ...hand, 0.43, 0.4, 0.43, 'skin'],
  ];
}

/**
 * Lays a brick between two joints: centred halfway, as long as their distance, its long x axis
 * pitched and then turned toward `to`. From the shoulder to the elbow of side 1 the drop of 1.7
 * gives a length of about 1.79 and a pitch of about 1.25; a positive pitch points down.
 */
function limb(from: Joint, to: Joint, width: number): ModelPart {
  const [dx, dy, dz] = [to[0] - from[0], to[1] - from[1], to[2] - from[2]];
  const middle: Joint = [from[0] + dx / 2, from[1] + dy / 2, from[2] + dz / 2];
  const pitch = -Math.atan2(dz, Math.hypot(dx, dy));
  return ['brick', ...middle, Math.hypot(dx, dy, dz), width, width, 'cloth', 0, pitch, Math.atan2(dy, dx)];
}

/**
 * The tube covers the first nine tenths of the length and the warhead is centred on its end: at
 * length 7 it runs from 0 to 6.3.
 */
function launcher(length: number): ModelPart[] {
  return [
    ['disc', 0.45 * length, 0, 0, 0.48, 0.48, 0.9 * length, 'firearm', 0, QUARTER_TURN],
    ['sphere', 0.9 * length, 0, 0, 0.1 * length, 0.58, 0.58, 'warhead'],
  ];
}

/** Scouts and machine gunners carry longer ones. */
function rifle(role: string, low: boolean): ModelPart[] {
  const long = role === 'scout' || role === 'machinegun';
  // The parts in front scale with this length, so they keep touching: the handguard ends at 0.67
  // of it, the barrel runs from 0.65 to 1.
  const length = low ? (long ? 12 : 10) : long ? 7.2 : 6.5;
  const parts: ModelPart[] = [
    ['brick', 0.6, 0, -0.12, 1.7, 0.5, 0.64, 'firearm'],
    ['brick', 0.33 * length, 0, 0, 0.28 * length, 0.56, 0.7, 'firearm'],
    ['brick', 0.55 * length, 0, 0, 0.24 * length, 0.48, 0.5, 'strap'],
    ['disc', 0.825 * length, 0, 0, 0.14, 0.14, 0.35 * length, 'firearm', 0, QUARTER_TURN],
    ['brick', 0.3 * length, 0, -0.55, 0.55, 0.4, 0.8, 'firearm', 0, 0.15],
  ];
  if (role === 'scout') {
    parts.push(['disc', 0.35 * length, 0, 0.65, 0.23, 0.23, 0.22 * length, 'firearm', 0, QUARTER_TURN]);
  }
  if (role === 'machinegun') parts.push(['brick', 0.38 * length, 0.4, -0.48, 1, 0.65, 0.8, 'firearm']);
  return parts;
}
