import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import type { ActorType, Point } from '../state/battleTypes';

/** Two discs never reach further than one cell, so that a test looks at nine cells only. */
const CELL = 48;
const COLUMNS = Math.ceil(WIDTH / CELL);
const ROWS = Math.ceil(HEIGHT / CELL);
/** Stations keep this much ground between them. */
const GAP = 3;

/** The ground that is taken, as discs; those of one cell are chained by their numbers. */
export interface OccupiedGround {
  readonly first: Int32Array;
  readonly next: number[];
  readonly xs: number[];
  readonly ys: number[];
  readonly radii: number[];
}

export function emptyGround(): OccupiedGround {
  return { first: new Int32Array(COLUMNS * ROWS).fill(-1), next: [], xs: [], ys: [], radii: [] };
}

export function stationRadius(type: ActorType): number {
  return type === 'vehicle' ? 18 : 5;
}

export function occupy(ground: OccupiedGround, point: Point, radius: number): void {
  const cell = rowOf(point.y) * COLUMNS + columnOf(point.x);
  ground.next.push(ground.first[cell]);
  ground.first[cell] = ground.xs.length;
  ground.xs.push(point.x);
  ground.ys.push(point.y);
  ground.radii.push(radius);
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

function columnOf(x: number): number {
  return Math.max(0, Math.min(COLUMNS - 1, Math.floor(x / CELL)));
}

function rowOf(y: number): number {
  return Math.max(0, Math.min(ROWS - 1, Math.floor(y / CELL)));
}
