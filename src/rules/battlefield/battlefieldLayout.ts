import type { Point } from '../../records/battleTypes';

export interface Hill extends Point {
  rx: number;
  ry: number;
  h: number;
}

/** An axis-aligned rectangle; x and y are its top-left corner. */
export interface Building extends Point {
  w: number;
  h: number;
}

/** One authored layout unit in world units. */
export const SCALE = Math.sqrt(12);
/** Hills, buildings and the river were authored on a map half this size. */
export const EXPANSION = 2;
export const WIDTH = 1308 * SCALE;
export const HEIGHT = 588 * SCALE + 300;

/** Side of a cell of the path grid. */
export const CELL = 24;
export const NX = Math.ceil(WIDTH / CELL);
export const NY = Math.ceil(HEIGHT / CELL);

export const hills: readonly Readonly<Hill>[] = [
  { x: 760, y: 270, rx: 325, ry: 235, h: 78 },
  { x: 1380, y: 770, rx: 338, ry: 235, h: 110 },
  { x: 1680, y: 240, rx: 299, ry: 195, h: 68 },
].map((hill) => ({
  x: hill.x * EXPANSION,
  y: hill.y * EXPANSION,
  rx: hill.rx * EXPANSION,
  ry: hill.ry * EXPANSION,
  h: hill.h,
}));

// Only their places are expanded: buildings keep their size on the larger map.
export const buildings: readonly Readonly<Building>[] = [
  { x: 540, y: 343, w: 45, h: 31 },
  { x: 616, y: 377, w: 40, h: 42 },
  { x: 656, y: 314, w: 48, h: 35 },
  { x: 728, y: 384, w: 36, h: 51 },
  { x: 1500, y: 343, w: 45, h: 32 },
  { x: 1540, y: 525, w: 52, h: 30 },
  { x: 1690, y: 490, w: 40, h: 53 },
].map((building) => ({ x: building.x * EXPANSION, y: building.y * EXPANSION, w: building.w, h: building.h }));

/** This battlefield has none; whoever draws the ground asks for them all the same. */
export const rocks: readonly Readonly<Point>[] = [];

/** How far the river bed swings around its mean line, and over what length, in authored units. */
export const BED_SWING = 72;
export const BED_LENGTH = 145;

/** The x of the river's centre line at the row y. */
export function bedAt(y: number): number {
  return (1140 + BED_SWING * Math.sin(y / (BED_LENGTH * EXPANSION))) * EXPANSION;
}
