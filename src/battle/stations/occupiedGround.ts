import type { ActorType, Point } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';

/** Two discs never reach further than one cell, so that a test looks at nine cells only. */
const CELL = 48;
const COLUMNS = Math.ceil(WIDTH / CELL);
const ROWS = Math.ceil(HEIGHT / CELL);
/** Stations keep this much ground between them. */
const GAP = 3;
/** The side of the small squares that a disc can cover as a whole. */
const SQUARE = 6;
const SQUARE_ROWS = Math.ceil(HEIGHT / SQUARE) + 1;
/** Eight squares make a byte. */
const ROW_BYTES = Math.ceil(WIDTH / SQUARE / 8) + 1;
/** The radius of a soldier's station, the smallest there is. */
const SMALLEST = 5;

/** The ground that is taken, as discs; those of one cell are chained by their numbers. */
export interface OccupiedGround {
  readonly first: Int32Array;
  readonly next: number[];
  readonly xs: number[];
  readonly ys: number[];
  readonly radii: number[];
  /** A bit for each square of the field, set when nobody finds room in it any more. */
  readonly full: Uint8Array;
}

export function emptyGround(): OccupiedGround {
  const first = new Int32Array(COLUMNS * ROWS).fill(-1);
  return { first, next: [], xs: [], ys: [], radii: [], full: new Uint8Array(ROW_BYTES * SQUARE_ROWS) };
}

export function stationRadius(type: ActorType): number {
  return type === 'vehicle' ? 18 : SMALLEST;
}

export function occupy(ground: OccupiedGround, point: Point, radius: number): void {
  const cell = rowOf(point.y) * COLUMNS + columnOf(point.x);
  ground.next.push(ground.first[cell]);
  ground.first[cell] = ground.xs.length;
  ground.xs.push(point.x);
  ground.ys.push(point.y);
  ground.radii.push(radius);
  fillSquares(ground.full, point, radius + SMALLEST + GAP);
}

/**
 * Whether a point of the field lies where nobody finds room any more. Hundreds who dig in at one place ask about a
 * hundred thousand points, and most of them are answered by this alone.
 */
export function isCrowded({ full }: OccupiedGround, { x, y }: Point): boolean {
  const column = Math.floor(x / SQUARE);
  return ((full[Math.floor(y / SQUARE) * ROW_BYTES + (column >> 3)] >> (column & 7)) & 1) === 1;
}

export function isFree(ground: OccupiedGround, point: Point, radius: number): boolean {
  const column = columnOf(point.x);
  const row = rowOf(point.y);
  // Among soldiers who dig in, whoever is in the way nearly always stands in the same cell.
  if (isTakenIn(ground, row * COLUMNS + column, point, radius)) return false;
  const bottom = Math.min(ROWS - 1, row + 1);
  const right = Math.min(COLUMNS - 1, column + 1);
  for (let r = Math.max(0, row - 1); r <= bottom; r++) {
    for (let c = Math.max(0, column - 1); c <= right; c++) {
      if (isTakenIn(ground, r * COLUMNS + c, point, radius)) return false;
    }
  }
  return true;
}

function isTakenIn(ground: OccupiedGround, cell: number, point: Point, radius: number): boolean {
  const { first, next, xs, ys, radii } = ground;
  for (let i = first[cell]; i >= 0; i = next[i]) {
    const dx = xs[i] - point.x;
    const dy = ys[i] - point.y;
    const room = radii[i] + radius + GAP;
    if (dx * dx + dy * dy < room * room) return true;
  }
  return false;
}

/** Marks the squares of which no corner lies further away than `room`, with a hair to spare for rounding. */
function fillSquares(full: Uint8Array, { x, y }: Point, room: number): void {
  const reach = (room - 0.001) ** 2;
  const right = Math.min(8 * ROW_BYTES - 1, Math.floor((x + room) / SQUARE));
  const bottom = Math.min(SQUARE_ROWS - 1, Math.floor((y + room) / SQUARE));
  for (let row = Math.max(0, Math.floor((y - room) / SQUARE)); row <= bottom; row++) {
    const dy = Math.max(Math.abs(row * SQUARE - y), Math.abs((row + 1) * SQUARE - y));
    for (let column = Math.max(0, Math.floor((x - room) / SQUARE)); column <= right; column++) {
      const dx = Math.max(Math.abs(column * SQUARE - x), Math.abs((column + 1) * SQUARE - x));
      if (dx * dx + dy * dy < reach) full[row * ROW_BYTES + (column >> 3)] |= 1 << (column & 7);
    }
  }
}

function columnOf(x: number): number {
  return Math.max(0, Math.min(COLUMNS - 1, Math.floor(x / CELL)));
}

function rowOf(y: number): number {
  return Math.max(0, Math.min(ROWS - 1, Math.floor(y / CELL)));
}
