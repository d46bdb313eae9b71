import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { type Ground, measureGround, unmeasured } from '../../rules/battlefield/groundHeight';

/**
 * What a battle knows of everybody on the march, a row for each in the order of their turns: the ground on which he
 * stands, and the point that he heads for. That order hardly changes from step to step, so an actor finds his row next
 * to that of the one before him, where a map of actors, or his route, would send the processor all over the memory.
 */
interface Notes {
  /** As it was after the last step, and as it is after everybody's turn in this one. */
  last: Rows;
  next: Rows;
  /** Where the next row is looked for in the one, and written in the other. */
  read: number;
  written: number;
}

interface Rows {
  /** So many numbers a row: x, y, the rest of the ground, and the point ahead. */
  numbers: Float64Array;
  /** The routes, which are replaced but never changed, and how far each actor has got on his. */
  paths: (readonly Point[] | null)[];
  indexes: Int32Array;
}

const NUMBERS = 9;
/** Whoever finds no row, because there are more or because he comes from elsewhere, measures again. */
const ROWS = 2048;
/** So many rows further on an actor looks for his own: those before him may have died or arrived. */
const LOOK_AHEAD = 16;

const notesOf = new WeakMap<BattleState, Notes>();
let notes = noNotes();
/** The row of the actor whose turn it is, −1 for none. */
let found = -1;

/** Where he is going, and what he stands on. Written anew for every actor, kept by nobody. */
const ahead: Point = { x: 0, y: 0 };
const ground = unmeasured();

/** Starts the turns of a step. */
export function beginTurns(s: BattleState): void {
  let own = notesOf.get(s);
  if (!own) {
    own = noNotes();
    notesOf.set(s, own);
  }
  const { last, next } = own;
  own.last = next;
  own.next = last;
  own.read = 0;
  own.written = 0;
  notes = own;
}

/** The point for which the actor whose turn it is heads, or null when he has arrived. Asked for first in his turn. */
export function pointAhead(s: BattleState, a: Actor): Point | null {
  const { path, pathIndex } = a;
  const { numbers, paths, indexes } = notes.last;
  found = findRow(a);
  if (found >= 0 && paths[found] === path && indexes[found] === pathIndex) {
    ahead.x = numbers[found * NUMBERS + 7];
    ahead.y = numbers[found * NUMBERS + 8];
    return ahead;
  }
  if (pathIndex >= path.length) return null;
  const point = path[pathIndex];
  ahead.x = point.x;
  ahead.y = point.y;
  // Where actors keep out of obstacles, the points of their routes are moved out of them too.
  return s.collisionMode === 'spatial' ? point : ahead;
}

function findRow({ x, y }: Actor): number {
  const { numbers } = notes.last;
  const end = Math.min(notes.read + LOOK_AHEAD, ROWS);
  for (let row = notes.read; row < end; row++) {
    if (numbers[row * NUMBERS] !== x || numbers[row * NUMBERS + 1] !== y) continue;
    notes.read = row + 1;
    return row;
  }
  return -1;
}

export function groundUnder(a: Actor): Ground {
  if (found < 0) return measureGround(ground, a);
  const { numbers } = notes.last;
  const start = found * NUMBERS;
  ground.x = numbers[start];
  ground.y = numbers[start + 1];
  ground.height = numbers[start + 2];
  ground.slope = numbers[start + 3];
  ground.dx = numbers[start + 4];
  ground.dy = numbers[start + 5];
  ground.roughness = numbers[start + 6];
  return ground;
}

/** The same after the actor's step, noted for his next one. */
export function groundAfterStep(s: BattleState, a: Actor): Ground {
  if (ground.x !== a.x || ground.y !== a.y) measureGround(ground, a);
  if (notes.written < ROWS) noteDown(notes.next, notes.written++, a, s.collisionMode !== 'spatial');
  return ground;
}

function noteDown({ numbers, paths, indexes }: Rows, row: number, a: Actor, keepsRoute: boolean): void {
  const start = row * NUMBERS;
  numbers[start] = ground.x;
  numbers[start + 1] = ground.y;
  numbers[start + 2] = ground.height;
  numbers[start + 3] = ground.slope;
  numbers[start + 4] = ground.dx;
  numbers[start + 5] = ground.dy;
  numbers[start + 6] = ground.roughness;
  numbers[start + 7] = ahead.x;
  numbers[start + 8] = ahead.y;
  paths[row] = keepsRoute ? a.path : null;
  indexes[row] = a.pathIndex;
}

function noNotes(): Notes {
  return { last: noRows(), next: noRows(), read: 0, written: 0 };
}

function noRows(): Rows {
  return {
    numbers: new Float64Array(ROWS * NUMBERS).fill(Number.NaN),
    paths: new Array(ROWS).fill(null),
    indexes: new Int32Array(ROWS),
  };
}
