/*
 * Builds a tank's hull, turret and gun as rows of shapes scaled from its measures. The record in
 * the look gives the sizes, while the silhouette of its design decides which extras appear. Each
 * of the three begins with the parts that show at any distance and stops there when distant. The
 * design must be a known one, which partsOf checks beforehand, and the record must already carry
 * the gun's length and height.
 */
import type { ModelPart } from './covers';
import type { Appearance } from './modelTypes';
import { QUARTER_TURN, SIDES } from './partRows';
import { SILHOUETTES, type Silhouette, type TankDesign } from './tankDesigns';

export function tankParts(kind: string, look: Appearance, distant: boolean): ModelPart[] | null {
  switch (kind) {
    case 'hull':
    case 'vehicle':
      return hull(look, distant);
    case 'turret':
      return turret(look, distant);
    case 'barrel':
      return gun(look, distant);
    default:
      return null;
  }
}

/** The hulls of these carry fuel drums at their rear. */
const WITH_DRUMS: readonly TankDesign[] = ['t55', 'type59', 't62', 't80', 't90'];
/** The turrets of these carry boxes at their sides. */
const WITH_SIDE_BOXES: readonly TankDesign[] = ['m60', 'm48', 'chieftain', 'leopard1'];

function hull({ design, tank }: Appearance, distant: boolean): ModelPart[] {
  const [length, fullWidth] = tank.hull;
  // All places across the hull use this narrowed width: 17 becomes 14.28, which puts the belts at
  // about 6.14 to either side.
  const width = 0.84 * fullWidth;
  const body: ModelPart[] = [
    ['proto-hull', 0, 0, 4.1, length, 0.69 * width, 3.7, 'hull'],
    ['proto-hull', -0.5, 0, 5.7, 0.87 * length, 0.77 * width, 1.6, 'hull'],
    ...SIDES.map((s): ModelPart => belt(0.98 * length, 0.43 * width * s)),
    ...(tank.skirts ? skirts(length, width, distant ? 1 : 4) : fenders(length, width)),
  ];
  // From afar the belts stand in for the road wheels.
  if (distant) return body;
  return [
    ...body,
    ...roadWheels(SILHOUETTES[design], tank.wheels, length, width),
    ['box', -0.32 * length, 0, 6.42, 0.22 * length, 0.45 * width, 0.22, 'track'],
    ...[0, 1, 2].map((bar): ModelPart => {
      // Three bars across the engine deck; on a hull of 26 they lie at about -6.2, -7.9 and -9.6,
      // within the plate below them.
      return ['box', -length * (0.24 + 0.064 * bar), 0, 6.57, 0.4, 0.44 * width, 0.12, 'tankFitting'];
    }),
    ['disc', 0.22 * length, -1.7, 6.47, 1.25, 1, 0.22, 'trim'],
    ...SIDES.map((s): ModelPart => {
      return ['box', 0.39 * length, 0.28 * width * s, 5.9, 1.7, 1.5, 0.9, 'trim', 0, 0.22];
    }),
    ...(WITH_DRUMS.includes(design) ? drums(length, width) : []),
  ];
}

/** One shape stands for all links of a track. */
export function belt(length: number, y: number): ModelPart {
  // The quarter turn about x stands the shape up: 4.8 becomes its height and the last 2.5 its
  // width. Support vehicles use it too.
  return ['proto-track', 0, y, 2.5, length, 4.8, 2.5, 'track', QUARTER_TURN];
}

function skirts(length: number, width: number, panels: number): ModelPart[] {
  // Each plate is 0.16 shorter than its share, which leaves a seam. Four panels on a hull of 30
  // have shares of 6.3 and centres at -9.45, -3.15, 3.15 and 9.45.
  const panel = (0.84 * length) / panels;
  return SIDES.flatMap((s) =>
    Array.from({ length: panels }, (_, at): ModelPart => {
      const x = 0.84 * length * ((at + 0.5) / panels - 0.5);
      return ['box', x, s * (0.43 * width + 1.4), 4.8, panel - 0.16, 0.26, 2.4, 'hull'];
    }),
  );
}

function fenders(length: number, width: number): ModelPart[] {
  return SIDES.map((s) => ['box', 0, 0.43 * width * s, 5.1, length, 2.8, 0.28, 'hull']);
}

function roadWheels(silhouette: Silhouette, count: number, length: number, width: number): ModelPart[] {
  const gap = 0.84 / (count - 1);
  // Keeps neighbours apart and caps the size: a hull of 30 with seven wheels gives 1.62, one of 26
  // with five would give 2.1 and is held at 1.75.
  const radius = silhouette.smallWheels ? 1.3 : Math.min(1.75, (0.4 * 0.81 * length) / (count - 1));
  return SIDES.flatMap((s) =>
    Array.from({ length: count }, (_, at): ModelPart => {
      // Listed places win, and a missing entry falls back to even spacing. Both count from the
      // rear, so 0.42 is taken off to centre them on the hull.
      const x = length * ((silhouette.wheels?.[at] ?? at * gap) - 0.42);
      // Just at the outer face of the belt, which reaches 1.25 from its middle; any further in,
      // the belt would hide the wheels.
      const y = s * (0.43 * width + 1.3);
      return ['proto-wheel', x, y, 2.5, 2 * radius, 2 * radius, 0.16, 'trim', QUARTER_TURN];
    }),
  );
}

function drums(length: number, width: number): ModelPart[] {
  return SIDES.map((s) => ['disc', -0.45 * length, 0.25 * width * s, 6.1, 1, 1, 3.7, 'hull', QUARTER_TURN]);
}

/** The stand of the machine gun. A model's y runs against that of the map, where the gun stands at -3. */
const MACHINE_GUN_SIDE = 3;

function turret({ design, era, tank }: Appearance, distant: boolean): ModelPart[] {
  const silhouette = SILHOUETTES[design];
  const [length, width] = tank.turret;
  const { bustle } = silhouette;
  const parts: ModelPart[] = [['disc', -1, 0, 6.4, 0.39 * width, 0.39 * width, 0.65, 'tankFitting']];
  // The turret shape is chosen by design, so a shape of that name has to exist.
  parts.push([`proto-${design}`, -1, 0, 8.32, length, width, 4, 'turret']);
  if (bustle) {
    // The box reaches into the turret and juts out behind. For the m60 it is 5.6 long around -7,
    // from -9.8 to -4.2, while the turret ends at -8.
    const x = -length * (0.42 + 0.2 * bustle);
    parts.push(['proto-hull', x, 0, 8.48, bustle * length, 0.75 * width, 2.6, 'turret']);
  }
  parts.push(...cheeks(design, silhouette, length, width));
  parts.push(['box', 0.38 * length, 0, 8.36, 3.1, 3.5, 2.7, 'turret', 0, -0.09]);
  parts.push(['disc', 0, -3, 10.8, 0.45, 0.45, 1.4, 'tankFitting']);
  parts.push(['disc', 0, MACHINE_GUN_SIDE, 10.4, 0.35, 0.35, 2.2, 'tankFitting']);
  if (distant) return parts;
  parts.push(...SIDES.map((s): ModelPart => hatch(silhouette.hatch ?? -2.6, 0.23 * width * s)));
  if (silhouette.cupola) parts.push(...cupola(width));
  if (silhouette.optics) parts.push(...sights(length, width));
  if (silhouette.era) parts.push(...reactiveArmor(length, width));
  // Asks for the era of the look, not the silhouette's `era`, which stands for armour.
  if (bustle && era === '2030') {
    parts.push(['box', -0.52 * length, 0, 10.04, 0.22 * length, 0.65 * width, 0.32, 'trim']);
  }
  if (WITH_SIDE_BOXES.includes(design)) parts.push(...sideBoxes(length, width));
  return parts;
}

/** Wedges beside the gun, in the shape of the turret itself. */
function cheeks(design: TankDesign, { family }: Silhouette, length: number, width: number): ModelPart[] {
  // Other families get an empty list, so the caller can spread the result unchecked.
  if (family !== 'leopard' && family !== 'chineseWedge' && family !== 'russianWedge') return [];
  const turn = family === 'leopard' ? 0.15 : 0.09;
  return SIDES.map((s) => [
    `proto-${design}`,
    0.27 * length,
    0.24 * width * s,
    8.16,
    0.43 * length,
    0.45 * width,
    3.12,
    'turret',
    0,
    0,
    s * turn,
  ]);
}

function hatch(x: number, y: number): ModelPart {
  return ['disc', x, y, 10.48, 1.5, 1.5, 0.35, 'trim'];
}

function cupola(width: number): ModelPart[] {
  // Meant for the default hatch at -2.6; it does not follow a silhouette's own `hatch`.
  return [
    ['disc', -2.5, -0.23 * width, 11.2, 1.65, 1.65, 1.45, 'turret'],
    ['dome', -2.5, -0.23 * width, 11.9, 1.5, 1.5, 0.65, 'turret'],
  ];
}

function sights(length: number, width: number): ModelPart[] {
  return [
    ['box', 1.5, -0.25 * width, 11, 2.5, 1.8, 1.3, 'turret'],
    ['box', 2.78, -0.25 * width, 11.03, 0.14, 1.3, 0.7, 'tankGlass'],
    ['disc', -0.21 * length, 0.22 * width, 11.1, 1, 1, 1.4, 'tankFitting'],
  ];
}

function reactiveArmor(length: number, width: number): ModelPart[] {
  return SIDES.flatMap((s) =>
    [0, 1, 2].map((at): ModelPart => {
      // Blocks are 0.15 of the length at steps of 0.18, so gaps remain: a turret of 14 has them at
      // 4.06, 1.54 and -0.98.
      const x = length * (0.29 - 0.18 * at);
      return ['box', x, 0.4 * width * s, 9.2, 0.15 * length, 1.3, 1.2, 'trim', 0, 0.25 * s, 0.1 * s];
    }),
  );
}

function sideBoxes(length: number, width: number): ModelPart[] {
  return SIDES.map((s) => ['box', -0.1 * length, 0.48 * width * s, 8.4, 3, 0.65, 1.4, 'tankFitting']);
}

function gun({ tank: { barrel, gunHeight } }: Appearance, distant: boolean): ModelPart[] {
  const tube = (x: number, radius: number, length: number, cover: ModelPart[7]): ModelPart => {
    return ['disc', x, 0, gunHeight, radius, radius, length, cover, 0, QUARTER_TURN];
  };
  // A barrel of 20 is centred at 13.6 and runs from 3.6 to 23.6. The muzzle ring below ends 0.01
  // short of that and is wider by 0.01, so the two surfaces do not coincide.
  const bare = tube(0.48 * barrel + 4, 0.48, barrel, 'gun');
  if (distant) return [bare];
  return [
    bare,
    tube(4.8, 0.69, 2.5, 'breechSleeve'),
    tube(0.43 * barrel + 4, 0.67, 2.5, 'midSleeve'),
    tube(0.98 * barrel + 3.85, 0.49, 0.28, 'tankFitting'),
  ];
}
