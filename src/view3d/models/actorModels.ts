import { machineColor, machineParts } from './machineParts';
import type { AddPart, Appearance } from './modelTypes';
import { placeParts, QUARTER_TURN, SIDES } from './partRows';
import { build } from './prototypeModels';

/** Places the parts of a kind in colours, and tells whether there is such a kind. */
export function buildActor(kind: string, look: Appearance, part: AddPart, distant = false): boolean {
  if (build(kind, look, part, false, distant)) return true;
  if (Object.hasOwn(POSTURES, kind)) {
    for (const [limb, x, y, z, pitch] of POSTURES[kind]) {
      buildActor(limb, look, pitched(part, x, y, z, pitch), distant);
    }
    return true;
  }
  const parts = machineParts(kind, look);
  if (!parts) return false;
  placeParts(parts, part, (cover) => machineColor(cover, look));
  return true;
}

/** Places the parts of a limb that is turned about y and moved. */
function pitched(part: AddPart, atX: number, atY: number, atZ: number, pitch: number): AddPart {
  const cos = Math.cos(pitch);
  const sin = Math.sin(pitch);
  return (shape, x, y, z, sx, sy, sz, tint, rx = 0, ry = 0, rz = 0) =>
    part(
      shape,
      atX + x * cos + z * sin,
      atY + y,
      atZ - x * sin + z * cos,
      sx,
      sy,
      sz,
      tint,
      rx,
      ry + pitch,
      rz,
    );
}

/** Where a soldier's pieces are, and how far each is pitched forward. */
type Limb = readonly [kind: string, x: number, y: number, z: number, pitch: number];

const POSTURES: Readonly<Record<string, readonly Limb[]>> = {
  infantry: [
    ['torso', 0, 0, 7, 0],
    ['helmet', 0, 0, 11, 0],
    ...SIDES.map((s): Limb => ['leg', 0, 1.4 * s, 5, 0]),
    ...arms(1.3, 8, -0.35),
  ],
  crouched: [
    ['torso', 0, 0, 5.5, 0],
    ['helmet', 0, 0, 9.5, 0],
    ...SIDES.map((s): Limb => ['leg', 0, 1.4 * s, 4, -1]),
    ...arms(1.3, 6.5, -0.35),
  ],
  prone: [
    ['torso', 0, 0, 2.4, QUARTER_TURN],
    ['helmet', 4, 0, 3, 0],
    ...SIDES.map((s): Limb => ['leg', -4, 1.4 * s, 2, QUARTER_TURN]),
    ...arms(3, 2.5, -0.8),
  ],
};

function arms(x: number, z: number, pitch: number): Limb[] {
  return [
    ['armL', x, 2, z, pitch],
    ['armR', x, -2, z, pitch],
  ];
}
