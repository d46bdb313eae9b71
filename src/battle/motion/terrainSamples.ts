import type { Actor, BattleState } from '../../records/battleTypes';
import { type Ground, measureGround, unmeasured } from '../../rules/battlefield/groundHeight';

/**
 * The grounds on which a battle's actors stand, a row for each in the order of their turns. That order hardly
 * changes from step to step, so an actor finds his row next to that of the one before him, where a map of
 * actors would send the processor all over the memory.
 */
interface Column {
  /** As they stood after the last step, and as they stand after their turn in this one. */
  last: Float64Array;
  next: Float64Array;
  /** Where the next row is looked for in the one, and written in the other. */
  read: number;
  written: number;
}

const ROW = 7;
/** Whoever finds no row, because there are more or because he comes from elsewhere, measures again. */
const ROWS = 2048;
/** So many rows further on an actor looks for his own: those before him may have died or arrived. */
const LOOK_AHEAD = 16 * ROW;

const columns = new WeakMap<BattleState, Column>();
let column = emptyColumn();

/** The ground under the actor whose turn it is. Written anew for every actor, kept by nobody. */
const ground = unmeasured();

/** Starts the turns of a step. */
export function beginTurns(s: BattleState): void {
  let own = columns.get(s);
  if (!own) {
    own = emptyColumn();
    columns.set(s, own);
  }
  const { last, next } = own;
  own.last = next;
  own.next = last;
  own.read = 0;
  own.written = 0;
  column = own;
}

export function groundUnder(a: Actor): Ground {
  const { last, read } = column;
  const { x, y } = a;
  const end = Math.min(read + LOOK_AHEAD, last.length);
  for (let row = read; row < end; row += ROW) {
    if (last[row] !== x || last[row + 1] !== y) continue;
    column.read = row + ROW;
    ground.x = x;
    ground.y = y;
    ground.height = last[row + 2];
    ground.slope = last[row + 3];
    ground.dx = last[row + 4];
    ground.dy = last[row + 5];
    ground.roughness = last[row + 6];
    return ground;
  }
  return measureGround(ground, a);
}

/** The same after the actor's step, noted for his next one. */
export function groundAfterStep(a: Actor): Ground {
  if (ground.x !== a.x || ground.y !== a.y) measureGround(ground, a);
  const { next, written } = column;
  if (written < next.length) {
    next[written] = ground.x;
    next[written + 1] = ground.y;
    next[written + 2] = ground.height;
    next[written + 3] = ground.slope;
    next[written + 4] = ground.dx;
    next[written + 5] = ground.dy;
    next[written + 6] = ground.roughness;
    column.written = written + ROW;
  }
  return ground;
}

function emptyColumn(): Column {
  const rows = () => new Float64Array(ROWS * ROW).fill(Number.NaN);
  return { last: rows(), next: rows(), read: 0, written: 0 };
}
