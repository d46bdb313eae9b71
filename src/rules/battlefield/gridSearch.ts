import type { Point } from '../../records/battleTypes';
import type { GridCell, SearchGraph } from '../../records/navigatorTypes';

/**
 * A weighted grid in which one moves to the four neighbours. Entering a cell costs its weight, at least 1;
 * weight 0 is a wall. After the first search the weights never change, so its routes may be kept in `routeCache`.
 */
export class GridGraph implements SearchGraph {
  routeCache?: Map<string, Point[]>;
  private readonly width: number;
  private readonly height: number;
  /** Column after column, each followed by a wall, with a column of walls at both ends. */
  private readonly weights: Float64Array;
  private heaviest: number;

  constructor(columns: readonly ArrayLike<number>[]) {
    this.width = columns.length;
    this.height = columns[0].length;
    this.weights = new Float64Array((this.width + 2) * (this.height + 1));
    for (let gx = 0; gx < this.width; gx++) this.weights.set(columns[gx], this.indexOf(gx, 0));
    this.heaviest = heaviestOf(this.weights);
  }

  avoid(gx: number, gy: number): void {
    const cell = this.indexOf(gx, gy);
    if (this.weights[cell] === 0) return;
    this.weights[cell] += AVOID_COST;
    this.heaviest = Math.max(this.heaviest, this.weights[cell]);
  }

  get grid(): { weight: number }[][] {
    return Array.from({ length: this.width }, (_, gx) =>
      Array.from({ length: this.height }, (_, gy) => ({ weight: this.weights[this.indexOf(gx, gy)] })),
    );
  }

  search<Place>(start: GridCell, end: GridCell, place: (gx: number, gy: number) => Place): Place[] {
    // A battle that was saved with another grid must not break the searches of all others.
    if (!this.holds(start) || !this.holds(end)) return [];
    const from = this.indexOf(start.gx, start.gy);
    const to = this.indexOf(end.gx, end.gy);
    if (from === to) return [];
    // Out of an area to avoid the search pays at once, and then heads straight for the other end.
    const backwards = chargesFor(this.weights[to]) > chargesFor(this.weights[from]);
    const before = backwards ? this.findWay(to, from) : this.findWay(from, to);
    if (!before) return [];
    const cells = backwards ? chain(before, from, to) : chain(before, to, from).reverse();
    const stride = this.height + 1;
    // The actor stands on the first cell already.
    return cells.slice(1).map((cell) => place(Math.floor(cell / stride) - 1, cell % stride));
  }

  /**
   * Whoever wants to get where he should not be pays a toll just before he arrives. Without knowing of it, the
   * search would first look at all the rest of the field. So it looks only where the way can still cost what it
   * probably costs, then a little more; what it leaves out can't be part of the way, so the way stays the same.
   */
  private findWay(from: number, to: number): Int32Array | null {
    const { weights } = this;
    const stride = this.height + 1;
    // Where a weight goes round the whole ring, the cells left out could decide between two equal ways.
    const toll = LEVELS * (this.heaviest + 1) < ring.length ? tollAt(weights, stride, to) : 0;
    if (toll > 0) {
      const steps =
        Math.abs(Math.floor(from / stride) - Math.floor(to / stride)) +
        Math.abs((from % stride) - (to % stride));
      const leaving = tollAt(weights, stride, from) - AVOID_COST * chargesFor(weights[from]);
      for (const detour of DETOURS) {
        const way = cheapestWay(weights, stride, from, to, toll, steps + leaving + toll + detour);
        if (way) return way;
      }
    }
    return cheapestWay(weights, stride, from, to, 0, Number.POSITIVE_INFINITY);
  }

  private holds({ gx, gy }: GridCell): boolean {
    return gx >= 0 && gx < this.width && gy >= 0 && gy < this.height;
  }

  private indexOf(gx: number, gy: number): number {
    return (gx + 1) * (this.height + 1) + gy;
  }
}

/** What it costs in addition to enter a cell that should be avoided: a detour of 60 cells is the better way. */
export const AVOID_COST = 60;
/** How much more than without a detour a way to such a cell may cost, from one attempt to the next. */
const DETOURS = [10, 20, 40, 80, 160, 320];

/** The four neighbours of a cell. */
const COLUMN_STEPS = [1, -1, 0, 0];
const ROW_STEPS = [0, 0, 1, -1];
/** Waiting cells are sorted by their promised total only this finely, in parts of one cost unit. */
const LEVELS = 4;

// One search runs at a time, so all graphs share these tables. A cell belongs to the running search when its
// mark is one of the search's two; thus nothing has to be cleared.
let costs = new Float64Array(0);
let previous = new Int32Array(0);
let marks = new Uint32Array(0);
let lastMark = 0;
/**
 * The waiting cells by level. Few levels are in use at once, so a ring will do; a cell behind so heavy a weight
 * that it comes round too early is merely looked at twice.
 */
const ring: number[][] = Array.from({ length: 512 }, () => []);
const RING_MASK = ring.length - 1;
/** How many cells wait in each level. The lists themselves only grow: making them anew was a good part of a search. */
const sizes = new Int32Array(ring.length);

/**
 * A* guided by the Manhattan distance. Answers for each cell of the way the one before it, or null.
 *
 * Within a level the last cell comes first, which leads straight on over open ground and costs no sorting. A
 * cell may thus be left too early; it is then entered again at the lower cost, and the search ends only when
 * no level remains that could beat the best way found.
 */
function cheapestWay(
  weights: Float64Array,
  stride: number,
  from: number,
  to: number,
  toll: number,
  limit: number,
): Int32Array | null {
  makeRoom(weights.length);
  // Local names spare a look-up in the module at each use.
  const cost = costs;
  const before = previous;
  const mark = marks;
  const waiting = ++lastMark;
  const left = ++lastMark;
  const endColumn = Math.floor(to / stride);
  const endRow = to % stride;

  let best = Number.POSITIVE_INFINITY;
  let count = 1;
  let level = LEVELS * (Math.abs(((from / stride) | 0) - endColumn) + Math.abs((from % stride) - endRow));
  cost[from] = 0;
  mark[from] = waiting;
  ring[level & RING_MASK][0] = from;
  sizes[level & RING_MASK] = 1;
  for (; count > 0 && level < best * LEVELS; level++) {
    const slot = level & RING_MASK;
    const cells = ring[slot];
    while (sizes[slot] > 0 && level < best * LEVELS) {
      const cell = cells[--sizes[slot]];
      count--;
      if (mark[cell] === left) continue;
      mark[cell] = left;
      const column = ((cell / stride) | 0) - endColumn;
      const row = (cell % stride) - endRow;
      const soFar = cost[cell];
      for (let side = 0; side < 4; side++) {
        const next = cell + COLUMN_STEPS[side] * stride + ROW_STEPS[side];
        const weight = weights[next];
        if (weight === 0) continue;
        const total = soFar + weight;
        if (mark[next] >= waiting && total >= cost[next]) continue;
        const promise = total + Math.abs(column + COLUMN_STEPS[side]) + Math.abs(row + ROW_STEPS[side]);
        if (promise >= best || promise + (weight <= AVOID_COST ? toll : 0) > limit) continue;
        cost[next] = total;
        before[next] = cell;
        mark[next] = waiting;
        if (next === to) {
          best = total;
          continue;
        }
        // Rounding must not put a cell behind the level at hand.
        const later = Math.max(level, (promise * LEVELS) | 0) & RING_MASK;
        ring[later][sizes[later]++] = next;
        count++;
      }
    }
  }
  sizes.fill(0);
  return best < Number.POSITIVE_INFINITY ? before : null;
}

/** The cells from one end of a way to the other, by each cell's neighbour on it. */
function chain(before: Int32Array, first: number, last: number): number[] {
  const cells = [first];
  for (let cell = first; cell !== last; ) {
    cell = before[cell];
    cells.push(cell);
  }
  return cells;
}

/** What every way from outside pays at least for the cells to avoid that lie around a cell. */
function tollAt(weights: Float64Array, stride: number, cell: number): number {
  makeRoom(weights.length);
  const seen = ++lastMark;
  /** Cells by how often one is charged from there on. */
  const charged: number[][] = [];
  const first = chargesFor(weights[cell]);
  charged[first] = [cell];
  for (let times = first; times > 0 && times < charged.length; times++) {
    for (const at of charged[times] ?? []) {
      if (marks[at] === seen) continue;
      marks[at] = seen;
      for (let side = 0; side < 4; side++) {
        const next = at + COLUMN_STEPS[side] * stride + ROW_STEPS[side];
        if (weights[next] === 0 || marks[next] === seen) continue;
        if (weights[next] <= AVOID_COST) return times * AVOID_COST;
        const more = times + chargesFor(weights[next]);
        charged[more] ??= [];
        charged[more].push(next);
      }
    }
  }
  return 0;
}

/** How many zones to avoid a cell of this weight lies in. */
function chargesFor(weight: number): number {
  return Math.floor((weight - 1) / AVOID_COST);
}

function heaviestOf(weights: Float64Array): number {
  let most = 0;
  for (let cell = 0; cell < weights.length; cell++) if (weights[cell] > most) most = weights[cell];
  return most;
}

function makeRoom(cells: number): void {
  if (costs.length >= cells) return;
  costs = new Float64Array(cells);
  previous = new Int32Array(cells);
  marks = new Uint32Array(cells);
}
