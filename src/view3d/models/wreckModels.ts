import type { WreckKind } from '../../view/wreckKind';
import { squareCanvas } from './atlasPainter';
import type { PartRow, Tint } from './modelTypes';
import { QUARTER_TURN, SIDES } from './partRows';

type Part = PartRow<Tint>;

const GUN = 8;
const TRACK = 9;

/** A burnt-out vehicle: a sunken hull, and what the fire threw about. */
export function wreckParts(kind: WreckKind): readonly Part[] {
  return kind === 'tank' ? TANK : [...VEHICLE, cabin(kind === 'armor' ? 5 : 3)];
}

const TANK: readonly Part[] = [
  ...sunkenHull(31, 17),
  ['disc', -1, 0.5, 5.1, 4.2, 4.2, 0.3, TRACK, 0, -0.06],
  ['proto-t55', -5, -3, 7, 11, 10, 4, 'turret', 0.22, -0.16, 0.42],
  ['disc', -6.4, -1.3, 9.9, 1.4, 1.4, 0.3, 'turret', 0.9, -0.2],
  // The barrel lies askew; a disc stands along z.
  ['disc', 9, -1, 7, 0.75, 0.75, 18, GUN, -2.044, 1.313],
  ['disc', 16.8, 0.8, 6.1, 0.95, 0.95, 1.6, GUN, -2.044, 1.313],
  ['box', -11.5, 2.6, 5.9, 5.5, 8, 0.4, 'hull', 0.1, -0.5, 0.1],
];

const VEHICLE: readonly Part[] = [
  ...sunkenHull(27, 15),
  ['box', 8, 2, 4.5, 7, 9, 1, 'hull', 0.5, -0.25, 0.2],
  ['box', -13.6, -1, 4.6, 0.5, 7, 5, 'hull', 0.1, 0.55],
];

function cabin(height: number): Part {
  return ['proto-hull', -4, 0, 6, 14, 13, height, 'hull', 0.12, 0.09, -0.12];
}

function sunkenHull(length: number, width: number): Part[] {
  const side = width / 2 + 0.6;
  const wheels = [-0.36, -0.18, 0.02, 0.2, 0.37];
  return [
    ['proto-hull', 0, 0, 3, length, width, 4, 'hull', 0.025, -0.06],
    ...SIDES.map((s): Part => {
      return ['proto-track', -1, s * side, 1.8, length - 2, 3.4, 2.8, TRACK, QUARTER_TURN, 0.04];
    }),
    ...SIDES.flatMap((s) =>
      wheels.map((x): Part => {
        return ['proto-wheel', x * length - 1, s * (side + 1.5), 1.7, 2.9, 2.9, 0.3, 'hull', QUARTER_TURN];
      }),
    ),
    // Thrown off: a wheel, and a piece of the track.
    ['disc', 0.3 * length, -width / 2 - 5, 0.5, 1.5, 1.5, 0.7, 'hull', 0.2, 0.15],
    ['box', -0.3 * length, width / 2 + 4.6, 0.3, 8, 2.6, 0.5, TRACK, 0, 0, 0.3],
  ];
}

const SIZE = 128;
const CELL = 32;
/** Not quite black: in the shade one would see nothing of what burnt. */
const SOOT = ['#1e211f', '#565a55', '#80593d', '#2c2f2d'];
/** On the edges of all parts. */
const ASH = 'rgba(150, 141, 126, 0.45)';

/** Burnt metal. The tiles of the atlas fall on cells of 32 pixels, so each cell has its own crack. */
export function burntMetal(): HTMLCanvasElement {
  const context = squareCanvas(SIZE);
  context.fillStyle = '#403d39';
  context.fillRect(0, 0, SIZE, SIZE);
  for (let speck = 0; speck < 384; speck++) {
    context.fillStyle = SOOT[speck % 4];
    context.fillRect((47 * speck) % SIZE, (71 * speck) % SIZE, 2 + (speck % 9), 1 + (speck % 4));
  }
  context.lineWidth = 2;
  for (let x = 0; x < SIZE; x += CELL) {
    for (let y = 0; y < SIZE; y += CELL) {
      context.strokeStyle = '#0b0e0c';
      context.beginPath();
      context.moveTo(x + 4, y + 3);
      context.lineTo(x + 13, y + 15);
      context.lineTo(x + 9, y + 21);
      context.lineTo(x + 24, y + 29);
      context.stroke();
      context.strokeStyle = ASH;
      context.strokeRect(x + 1, y + 1, CELL - 2, CELL - 2);
    }
  }
  return context.canvas;
}
