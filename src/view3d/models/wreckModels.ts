/*
 * Gives a wreck as rows of boxes and paints a picture of burnt metal. A tank has fixed rows; the
 * other kinds share one hull and get a cabin whose height depends on the kind. Both hulls come
 * from one helper. The picture uses no random numbers, so each call paints the same.
 */
import type { WreckKind } from '../../view/wreckKind';
import { squareCanvas } from './atlasPainter';
import type { PartRow, Tint } from './modelTypes';

type Part = PartRow<Tint>;

const GUN = 8;
const TRACK = 9;

/** A burnt-out vehicle: a sunken hull, and what the fire threw about. */
export function wreckParts(kind: WreckKind): readonly Part[] {
  return kind === 'tank' ? TANK : [...VEHICLE, cabin(kind === 'armor' ? 5 : 3)];
}

const TANK: readonly Part[] = [
  ...sunkenHull(31, 17),
  ['box', -5, -3, 7, 11, 10, 4, 'turret', 0.22, -0.16, 0.42],
  // The barrel lies askew.
  ['box', 9, -1, 7, 18, 1.5, 1.5, GUN, 0, 0.12, 0.23],
];

const VEHICLE: readonly Part[] = [
  ...sunkenHull(27, 15),
  ['box', 8, 2, 4.5, 7, 9, 1, 'hull', 0.5, -0.25, 0.2],
];

function cabin(height: number): Part {
  return ['box', -4, 0, 6, 14, 13, height, 'hull', 0.12, 0.09, -0.12];
}

function sunkenHull(length: number, width: number): Part[] {
  // The second box is 2 shorter and 4 wider, so it stands out at the sides: for the tank's 31 by
  // 17 it is 29 by 21.
  return [
    ['box', 0, 0, 3, length, width, 4, 'hull', 0.025, -0.06],
    ['box', -1, 0, 1.8, length - 2, width + 4, 2.5, TRACK, 0, 0, -0.04],
  ];
}

const SIZE = 128;
const CELL = 32;
const SOOT = ['#101311', '#363a37', '#51483f', '#191c1b'];

/** Burnt metal. The tiles of the atlas fall on cells of 32 pixels, so each cell has its own crack. */
export function burntMetal(): HTMLCanvasElement {
  const context = squareCanvas(SIZE);
  context.fillStyle = '#252726';
  context.fillRect(0, 0, SIZE, SIZE);
  for (let speck = 0; speck < 384; speck++) {
    context.fillStyle = SOOT[speck % 4];
    // 47 and 71 are odd, so places repeat only after 128 specks: the 384 go three times over the
    // same spots, each time with other widths.
    context.fillRect((47 * speck) % SIZE, (71 * speck) % SIZE, 2 + (speck % 9), 1 + (speck % 4));
  }
  context.strokeStyle = '#0b0e0c';
  context.lineWidth = 2;
  for (let x = 0; x < SIZE; x += CELL) {
    for (let y = 0; y < SIZE; y += CELL) {
      context.beginPath();
      // The crack keeps within 4 to 24 across and 3 to 29 down, so it never reaches the next cell.
      context.moveTo(x + 4, y + 3);
      context.lineTo(x + 13, y + 15);
      context.lineTo(x + 9, y + 21);
      context.lineTo(x + 24, y + 29);
      context.stroke();
    }
  }
  return context.canvas;
}
