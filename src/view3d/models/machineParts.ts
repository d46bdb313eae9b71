/*
 * Holds the machines of 2030 as tables of unit shapes, and turns the covers named there into tints
 * of a look. Complete machines and their moving pieces stand side by side in `MACHINES`, often
 * built from the same rows, so a body drawn alone matches the one in the whole machine. Mirrored
 * parts come from the signs in `SIDES` and `CORNERS`. The tables are built when the module loads,
 * so a constant must stand above those that spread it.
 */
import type { Appearance, PartRow, Tint } from './modelTypes';
import { QUARTER_TURN, SIDES } from './partRows';

/** The colours of machines that no paint covers. */
export const MACHINE_COLORS = {
  dark: '#343b37',
  metal: '#89918a',
  glass: '#90cbd0',
  lamp: '#49bcff',
} as const;

/** All of the look's paint, one colour of it, or a fixed colour. */
type Cover = 'paint' | 'paint1' | 'paint2' | keyof typeof MACHINE_COLORS;
type Part = PartRow<Cover>;

/**
 * `paint` hands over all three colours as one array, while `paint1` and `paint2` pick a single
 * string; the remaining covers are keys of `MACHINE_COLORS`.
 */
export function machineColor(cover: Cover, { paint }: Appearance): Tint {
  switch (cover) {
    case 'paint':
      return paint;
    case 'paint1':
      return paint[0];
    case 'paint2':
      return paint[1];
    default:
      return MACHINE_COLORS[cover];
  }
}

/** The parts of a machine of 2030, or of a piece of one that moves by itself; null for other kinds. */
export function machineParts(kind: string, { role }: Appearance): readonly Part[] | null {
  // Rotors are chosen by role, as the kind is the same for both aircraft; any role but
  // `helicopter` gets the four of a drone.
  if (kind === 'rotor') return role === 'helicopter' ? HELICOPTER_ROTORS : DRONE_ROTORS;
  // Asking for an own key keeps inherited names such as `toString` from passing for a machine.
  return Object.hasOwn(MACHINES, kind) ? MACHINES[kind] : null;
}

/**
 * The sign pairs (-1, -1), (-1, 1), (1, -1) and (1, 1): back or front first, then the side.
 */
const CORNERS = SIDES.flatMap((a) => SIDES.map((b) => [a, b] as const));

function fuselage(length: number, width: number): Part[] {
  return [
    ['brick', 0, 0, 3, length, width, 4, 'paint'],
    ['dome', 4, 0, 3.5, 3, 2.7, 2.3, 'glass'],
  ];
}

/**
 * The tail spans x from -11.5 to -6.5 and so runs into the fuselage, which ends at -8.
 */
const HELICOPTER: Part[] = [
  ...fuselage(16, 6),
  ['brick', -9, 0, 4, 5, 2, 2, 'paint'],
  ...SIDES.map((s): Part => ['sphere', 7, 2 * s, 4, 1.8, 1.6, 1.6, 'lamp']),
  ...SIDES.map((s): Part => ['brick', 0, 4 * s, 6, 4, 7, 1.2, 'paint', (s * 75 * Math.PI) / 180]),
  ...SIDES.map((s): Part => ['disc', 0, 6 * s, 9.4, 1.2, 1.2, 2, 'dark']),
];

/**
 * The product of the signs turns each arm by 45 degrees towards its own corner. An arm of 9
 * centred at (3, 3) reaches about 6.2 on both axes, just past the disc at (6, 6).
 */
const DRONE_ARMS: Part[] = [
  ...CORNERS.map(
    ([a, b]): Part => ['brick', 3 * a, 3 * b, 3, 9, 1.1, 1.1, 'dark', 0, 0, (a * b * Math.PI) / 4],
  ),
  ...CORNERS.map(([a, b]): Part => ['disc', 6 * a, 6 * b, 5, 3.8, 3.8, 0.6, 'dark']),
];

const HELICOPTER_ROTORS = SIDES.map((s): Part => ['disc', 0, 6 * s, 10.5, 5, 5, 0.6, 'dark']);
/**
 * Same places as the discs in `DRONE_ARMS`, so the two must be moved together.
 */
const DRONE_ROTORS = CORNERS.map(([a, b]): Part => ['disc', 6 * a, 6 * b, 5, 3.8, 3.8, 0.4, 'dark']);

const DOG_BODY = walkerBody(12, 6);
const FROG_BODY = walkerBody(8, 3);

/**
 * The eyes follow the head: with `headX` 6 the head ends at x = 7.5, and eyes of radius 0.65 at x
 * = 8 still touch it.
 */
function walkerBody(length: number, headX: number): Part[] {
  return [
    ['brick', 0, 0, 6, length, 6, 4, 'paint'],
    ['brick', headX, 0, 7, 3, 5, 3, 'paint'],
    ...SIDES.map((s): Part => ['sphere', headX + 2, 1.5 * s, 8, 0.65, 0.65, 0.65, 'glass']),
  ];
}

/** Four legs that don't move. */
function standing(length: number): Part[] {
  // The lean changes sign with `a`, so front and hind legs tilt in opposite directions.
  return CORNERS.map(([a, b]) => ['brick', 4 * a, 4 * b, 3, length, 2, 5, 'paint2', 0, -0.35 * a]);
}

/** One leg from its hip. */
function walkerLeg(upper: number, foot: number, footWidth: number): Part[] {
  // The origin is the hip, which is why the heights are negative, unlike those of `standing`.
  return [
    ['brick', -1, 0, -1, upper, 2, 3, 'paint2', 0, -0.5],
    ['brick', 0.5, 0, -3, 1.5, 1.8, 3, 'dark', 0, 0.45],
    ['brick', 1, 0, -4, foot, footWidth, 1.2, 'dark'],
  ];
}

function tracks(length: number, width: number): Part[] {
  // Spreads four wheels evenly over 80% of the length: for 16 they stand at -6.4, -2.13, 2.13 and
  // 6.4.
  const wheels = [0, 1, 2, 3].map((at) => length * (-0.4 + (0.8 * at) / 3));
  // For a width of 10 the belt covers y from 4.5 to 7.5 and overlaps the body, which ends at 5.
  // The wheels reach 7.65 and so stand out from the belt by 0.15.
  return SIDES.flatMap((s): Part[] => [
    ['brick', 0, s * (width / 2 + 1), 3, length + 1, 3, 5, 'dark'],
    ...wheels.map((x): Part => ['disc', x, s * (width / 2 + 2), 3, 2, 2, 1.3, 'paint2', QUARTER_TURN]),
  ]);
}

const MACHINES: Readonly<Record<string, readonly Part[]>> = {
  helicopter: HELICOPTER,
  drone: [...fuselage(9, 7), ...DRONE_ARMS, ['sphere', -1, 0, 0, 1.5, 1.5, 2.2, 'paint2']],
  scoutDrone: [...fuselage(6, 7), ...DRONE_ARMS],
  droneGun: [['disc', 4, 0, 1, 0.5, 0.5, 10, 'dark', 0, QUARTER_TURN]],

  dog: [...DOG_BODY, ...standing(1.8)],
  dogBody: DOG_BODY,
  dogLeg: walkerLeg(1.6, 2.5, 2),
  dogGun: [['disc', 8, 0, 9, 0.5, 0.5, 11, 'dark', 0, QUARTER_TURN]],
  frog: [
    ...FROG_BODY,
    ...standing(5),
    ...CORNERS.map(([a, b]): Part => ['disc', 4 * a - 1, 5.2 * b, 1, 3.5, 2.5, 1.2, 'dark']),
  ],
  frogBody: FROG_BODY,
  frogLeg: walkerLeg(4, 4, 3),

  ball: [
    ['sphere', 0, 0, 6, 6, 6, 6, 'paint'],
    ['disc', 0, 0, 6, 6.5, 6.5, 2.4, 'dark', QUARTER_TURN],
    ['dome', 4, 0, 7, 2.5, 3, 2, 'paint2'],
    ['sphere', 5.5, 0, 8, 1, 1, 1, 'glass'],
  ],

  crawler: [...tracks(16, 10), ['brick', 0, 0, 3, 16, 10, 3, 'paint'], ['brick', 2, 0, 4, 8, 6, 2, 'paint2']],
  crawlerGun: [
    ['disc', 0, 0, 5, 3, 3, 3, 'paint1'],
    ['brick', 2, 0, 7, 6, 4, 3, 'paint'],
    ...SIDES.map((s): Part => ['disc', 9, 0.8 * s, 7, 0.4, 0.4, 15, 'metal', 0, QUARTER_TURN]),
  ],

  shield: [...tracks(18, 13), ['brick', 0, 0, 5, 18, 13, 5, 'paint'], ['brick', 2, 0, 8, 8, 6, 2, 'paint2']],
  shieldPlate: [
    ['brick', 11, 0, 11, 3, 45, 13, 'paint', 0, 0.2],
    ...[-16, -8, 0, 8, 16].map((y): Part => ['brick', 13, y, 11, 1, 2, 11, 'paint2', 0, 0.2]),
  ],

  moto: [
    ...SIDES.map((s): Part => ['disc', 6 * s, 0, 3, 3, 3, 2.4, 'dark', QUARTER_TURN]),
    ['brick', 0, 0, 5, 12, 4, 4, 'paint'],
    ['brick', 0, 0, 9, 4, 4, 6, 'paint'],
    ['dome', 1, 0, 13, 2.6, 2.6, 2.5, 'paint'],
    ...SIDES.map((s): Part => ['brick', -1, 3 * s, 6, 2, 2, 8, 'metal', 0, -0.25]),
    ...SIDES.map((s): Part => ['disc', 0, 3 * s, 10, 0.8, 0.8, 10, 'paint2', 0, QUARTER_TURN]),
  ],
};
