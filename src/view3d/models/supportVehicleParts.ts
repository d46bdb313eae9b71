/*
 * Builds carriers, scout cars, guns and rocket launchers from rows of shapes. Role, era and
 * faction first settle a layout, and from it follow the hull, the running gear and what stands on
 * top. Towed pieces leave that path early and get a carriage and a cradle instead. Turret and
 * barrel are asked for as separate kinds, so their heights and places must be kept in step with
 * each other by hand. From afar, small details are left out.
 */
import type { ModelPart } from './covers';
import type { Appearance } from './modelTypes';
import { QUARTER_TURN, SIDES } from './partRows';
import { belt } from './tankParts';

type Role = 'ifv' | 'antitank_vehicle' | 'recon_vehicle' | 'artillery' | 'rocket';

/** How a support vehicle is laid out; it follows from its role, era and faction. */
interface Layout {
  /**
   * Such a piece has no hull of its own; chassis and turret both test this before anything else.
   */
  readonly towed: boolean;
  /** A carrier with an upright box for its crew. */
  readonly boxCarrier: boolean;
  /**
   * Wheels instead of tracks; this also decides the number and the size of the wheels.
   */
  readonly wheeled: boolean;
  readonly length: number;
  readonly width: number;
}

/** The parts of a carrier, a scout car, a gun or a rocket launcher; null for any other role or kind. */
export function supportVehicleParts(
  kind: string,
  look: Appearance,
  low: boolean,
  distant: boolean,
): ModelPart[] | null {
  const { role } = look;
  // With null the caller goes on to the soldier parts, which is how the machine gun of a carrier
  // is found.
  if (!isSupportRole(role)) return null;
  switch (kind) {
    case 'vehicle':
    case 'hull':
    case 'artillery':
    case 'rocket':
      return chassis(role, look, distant);
    case 'turret':
    case 'artilleryTurret':
      return turret(role, look, distant);
    case 'barrel':
    case 'artilleryBarrel':
      return gun(role, low, distant);
    default:
      return null;
  }
}

/**
 * The table of widths doubles as the list of roles; hasOwn keeps inherited names such as
 * "toString" from passing.
 */
function isSupportRole(role: string): role is Role {
  return Object.hasOwn(WIDTHS, role);
}

const WIDTHS: Readonly<Record<Role, number>> = {
  ifv: 13,
  antitank_vehicle: 13,
  recon_vehicle: 11,
  artillery: 16,
  rocket: 13,
};

/**
 * Every era but 2030 counts as the older one. A 1970 antitank vehicle of the middle_east faction
 * is both a box carrier and wheeled, so the two flags do not exclude each other.
 */
function layoutOf(role: Role, { era, faction }: Appearance): Layout {
  const modern = era === '2030';
  const carrier = role === 'ifv' || role === 'antitank_vehicle';
  const western = faction === 'usa' || faction === 'middle_east';
  return {
    towed: !modern && faction === 'china' && (role === 'artillery' || role === 'rocket'),
    boxCarrier: !modern && western && carrier,
    wheeled: isWheeled(role, modern, faction),
    length: lengthOf(role, modern, faction),
    width: WIDTHS[role],
  };
}

/**
 * Carriers of the ifv role and artillery fall to the default and run on tracks in both eras.
 */
function isWheeled(role: Role, modern: boolean, faction: Appearance['faction']): boolean {
  switch (role) {
    case 'antitank_vehicle':
      return modern
        ? faction === 'usa' || faction === 'europe'
        : faction === 'soviet' || faction === 'middle_east';
    case 'recon_vehicle':
      return !(modern && faction === 'soviet');
    case 'rocket':
      return !(modern && faction === 'europe');
    default:
      return false;
  }
}

function lengthOf(role: Role, modern: boolean, faction: Appearance['faction']): number {
  switch (role) {
    case 'recon_vehicle':
      return modern ? 27 : 22;
    case 'artillery':
      return modern ? 34 : 30;
    case 'rocket':
      // The same condition gives a wheeled launcher its fourth pair of wheels in runningGear;
      // change both together.
      return modern && faction !== 'usa' ? 40 : 34;
    default:
      // Only the two carrier roles arrive here.
      if (modern) return 30;
      return faction === 'usa' || faction === 'middle_east' ? 24 : 28;
  }
}

function chassis(role: Role, look: Appearance, distant: boolean): ModelPart[] {
  const layout = layoutOf(role, look);
  // Must come before the hull is built, since a carriage uses neither the length nor the width of
  // the layout.
  if (layout.towed) return carriage(role);
  const { length, width } = layout;
  const parts: ModelPart[] = [
    ...runningGear(role, layout, look, distant),
    ['proto-hull', 0, 0, 5.2, length, width, 4.8, 'hull'],
  ];
  if (role === 'rocket') parts.push(...cab(length, width), ...launcher(look, distant));
  else parts.push(...superstructure(layout, distant));
  return parts;
}

/** A towed gun or launcher stands on two wheels and two legs, which spread toward their spades. */
function carriage(role: Role): ModelPart[] {
  // The legs are 22 long and turned by 0.18, so their rear ends come to about x -19.8 and y 6 on
  // either side, where the spades lie.
  const parts: ModelPart[] = [
    ...SIDES.map((s): ModelPart => ['disc', -1, 7 * s, 3, 3, 3, 1.7, 'track', QUARTER_TURN]),
    ...SIDES.map((s): ModelPart => ['brick', -9, 4 * s, 2, 22, 1.5, 1.7, 'hull', 0, 0, -0.18 * s]),
    ...SIDES.map((s): ModelPart => ['brick', -19, 6 * s, 0.8, 3, 3, 0.7, 'trim']),
    ['brick', 0, 0, 5, 8, 11, 3, 'hull'],
    ['disc', 0, 0, 8, 2.5, 2.5, 5, 'trim'],
  ];
  // A launcher adds four columns of three tubes, twelve in all.
  if (role !== 'rocket') return parts;
  for (const y of [-4.5, -1.5, 1.5, 4.5]) {
    for (const z of [11, 13.7, 16.4]) parts.push(['disc', -2, y, z, 1.05, 1.05, 17, 'trim', 0, RAISED]);
  }
  return parts;
}

/** Launchers point a little upward. */
const ELEVATION = 0.17;
/**
 * Discs stand upright until turned, bricks already lie along x. A disc therefore takes this pitch
 * and a brick takes -ELEVATION to end up at the same slope.
 */
const RAISED = QUARTER_TURN - ELEVATION;

function runningGear(
  role: Role,
  layout: Layout,
  { era, faction }: Appearance,
  distant: boolean,
): ModelPart[] {
  const { wheeled, boxCarrier, length, width } = layout;
  // Has an effect only on wheeled launchers; the european one of 2030 runs on tracks and keeps its
  // six wheels a side.
  const longTruck = role === 'rocket' && era === '2030' && faction !== 'usa';
  // Wheels on one side. `wheeled` is asked first, so a wheeled box carrier gets three, not five.
  const count = wheeled ? (longTruck ? 4 : 3) : boxCarrier ? 5 : 6;
  const radius = wheeled ? 2.4 : 1.65;
  // Spreads the wheels evenly from 0.39 of the length in front to -0.39 behind: three on a length
  // of 22 stand at 8.58, 0 and -8.58. The count must stay above one because of the division.
  const places = SIDES.flatMap((s) =>
    Array.from({ length: count }, (_, at) => ({ s, x: length * (0.39 - (0.78 * at) / (count - 1)) })),
  );
  const wheels = places.map(({ s, x }): ModelPart => {
    return ['disc', x, s * (0.5 * width + 1.1), 2.5, radius, radius, 1.4, 'track', QUARTER_TURN];
  });
  // Hubs sit 0.8 further out than the wheels, whose half thickness is 0.7, so they show on the
  // outer face. Their sizes are diameters, while those of the wheels are radii.
  const hubs = places.map(({ s, x }): ModelPart => {
    const size = 1.45 * radius;
    return ['proto-wheel', x, s * (0.5 * width + 1.9), 2.5, size, size, 0.2, 'trim', QUARTER_TURN];
  });
  // From afar a tracked vehicle keeps only its belts, a wheeled one its wheels without hubs.
  return [
    ...(wheeled ? [] : SIDES.map((s): ModelPart => belt(length, 0.47 * width * s))),
    ...(wheeled || !distant ? wheels : []),
    ...(distant ? [] : hubs),
  ];
}

function cab(length: number, width: number): ModelPart[] {
  // The cab is 8 long, so its front lies at x + 4; the windscreen and the grille are placed just
  // before that face.
  const x = 0.34 * length;
  return [
    ['brick', x, 0, 10.3, 8, width, 9, 'hull'],
    ['box', x + 4.1, 0, 11.8, 0.18, 0.78 * width, 2.8, 'glass'],
    ['box', x + 4.2, 0, 7.5, 0.3, 0.75 * width, 1.6, 'track'],
  ];
}

/**
 * The older launchers look the same at every distance. An older chinese one never gets here, as it
 * is towed.
 */
function launcher({ era, faction }: Appearance, distant: boolean): ModelPart[] {
  if (era === '2030') return distant ? [...RAMP, ...PODS] : [...RAMP, ...PODS, ...POD_MOUTHS];
  return [...RAMP, ...(faction === 'usa' ? LARGE_ROCKET : OPEN_TUBES)];
}

/** Carries whatever is launched: a hinge at the rear and two jacks behind the cab. */
const RAMP: ModelPart[] = [
  ['brick', -12, 0, 8.7, 5, 8, 3.4, 'hull'],
  ...SIDES.map((s): ModelPart => ['box', 0.5, 2.6 * s, 9.7, 1.2, 1, 5.4, 'track']),
];

/**
 * The nose belongs on the front end of the body: -3 + 12.5 * cos 0.17 is about 9.3, and the height
 * there about 17.1. A new slope or length means moving the nose and fins too.
 */
const LARGE_ROCKET: ModelPart[] = [
  ['brick', -3, 0, 12, 22, 2, 2, 'trim', 0, -ELEVATION],
  ['disc', -3, 0, 15, 2.2, 2.2, 25, 'trim', 0, RAISED],
  ['sphere', 9.5, 0, 17.2, 3.5, 2.1, 2.1, 'trim'],
  ...SIDES.map((s): ModelPart => ['box', -13, 2.5 * s, 13.3, 5, 4, 0.3, 'trim']),
];

const PODS: ModelPart[] = SIDES.map((s) => ['brick', -5, 3.6 * s, 13, 23, 6.2, 5.5, 'hull', 0, -ELEVATION]);

/**
 * Four mouths to a pod. The pod's front face lies near x 6.33, from -5 + 11.5 * cos 0.17, so discs
 * at 6.4 just cover it; they do not follow if the pods are moved.
 */
const POD_MOUTHS: ModelPart[] = SIDES.flatMap((s) =>
  [-1.45, 1.45].flatMap((dy) =>
    [-1.3, 1.3].map((dz): ModelPart => {
      return ['disc', 6.4, 3.6 * s + dy, 14.7 + dz, 1, 1, 0.25, 'track', 0, RAISED];
    }),
  ),
);

/**
 * Three columns and two rows on each side make twelve tubes.
 */
const OPEN_TUBES: ModelPart[] = SIDES.flatMap((s) =>
  [-1.7, 0, 1.7].flatMap((dy) =>
    [12, 14.6].map((z): ModelPart => ['disc', -5, 3 * s + dy, z, 0.8, 0.8, 20, 'trim', 0, RAISED]),
  ),
);

function superstructure({ boxCarrier, length, width }: Layout, distant: boolean): ModelPart[] {
  const parts: ModelPart[] = [
    boxCarrier
      ? ['brick', -1.1, 0, 8.6, 0.9 * length, 0.91 * width, 6.2, 'hull']
      : ['proto-hull', -1.1, 0, 8.2, 0.78 * length, 0.91 * width, 3.8, 'hull'],
    ['box', -0.44 * length, 0, 7.8, 0.28, 0.55 * width, 5.5, 'trim'],
  ];
  if (distant) return parts;
  return [
    ...parts,
    ...SIDES.map((s): ModelPart => {
      return ['box', 0.33 * length, 0.27 * width * s, 10.3, 2.7, 1.5, 0.55, 'glass'];
    }),
    ...[0, 1, 2].map((bar): ModelPart => {
      return ['box', -0.2 * length - 2.2 * bar, 0, 10.3, 0.65, 0.55 * width, 0.16, 'track'];
    }),
    ...[-3, 3].map((x): ModelPart => ['disc', x, -0.27 * width, 10.4, 1.4, 1.4, 0.25, 'trim']),
  ];
}

/**
 * Sight and hatch heights follow the roof, which is at 16.9 for artillery (13.4 plus half of 7)
 * and at 15 for the others.
 */
function turret(role: Role, look: Appearance, distant: boolean): ModelPart[] {
  if (layoutOf(role, look).towed) return CRADLE;
  // Within this function the flag hides the function `gun`.
  const gun = role === 'artillery';
  const sight = gun ? 18.1 : 16;
  const parts: ModelPart[] = [
    gun ? ['disc', -1, 0, 11, 5, 5, 0.8, 'fitting'] : ['disc', -1, 0, 11, 3.1, 3.1, 0.8, 'fitting'],
    gun
      ? ['proto-hull', -2, 0, 13.4, look.era === '2030' ? 17 : 14, 12, 7, 'turret']
      : ['proto-hull', -2, 0, 12.8, 8, 7, 4.4, 'turret'],
    ...(role === 'antitank_vehicle' ? MISSILES : []),
    ['disc', -3, -2, gun ? 17.3 : 15.2, 1.45, 1.45, 0.5, 'trim'],
  ];
  if (distant) return parts;
  parts.push(
    ['box', 0, -2, sight, 2.2, 1.7, 1.1, 'turret'],
    ['box', 1.2, -2, sight, 0.15, 1.3, 0.6, 'glass'],
  );
  if (gun) parts.push(['box', -9, 0, 12.4, 1.5, 9, 3.2, 'trim']);
  return parts;
}

/** With the shield of a towed gun. */
const CRADLE: ModelPart[] = [
  ['brick', 0, 0, 11, 5, 4, 5, 'hull'],
  ['brick', 1.5, 0, 13, 1, 13, 9, 'trim', 0, -0.12],
];

const MISSILES: ModelPart[] = SIDES.map((s) => ['brick', 4, 2.4 * s, 17, 11, 2.5, 2.5, 'trim']);

/**
 * The tube begins at `start` and is placed by its middle: for the light gun 3.74 + 6.5 gives
 * 10.24, and the muzzle is at 16.74. The brake sits at 0.92 of the length, here 15.7, and is
 * dropped from afar.
 */
function gun(role: Role, low: boolean, distant: boolean): ModelPart[] {
  const heavy = role === 'artillery';
  const start = heavy ? 2 : 3.74;
  const length = heavy ? 34 : 13;
  const height = heavy || low ? 15 : 15.2;
  const radius = heavy ? 0.58 : 0.3;
  const tube: ModelPart[] = [
    ['disc', start + length / 2, 0, height, radius, radius, length, 'fitting', 0, QUARTER_TURN],
  ];
  if (distant) return tube;
  const brake = start + 0.92 * length;
  return [
    ...tube,
    heavy
      ? ['disc', brake, 0, height, 0.8, 0.8, 2, 'trim', 0, QUARTER_TURN]
      : ['disc', brake, 0, height, 0.36, 0.36, 0.7, 'trim', 0, QUARTER_TURN],
  ];
}
