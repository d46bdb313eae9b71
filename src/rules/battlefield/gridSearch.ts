import type { Point } from '../../battle/state/battleTypes';

export interface GridCell {
  gx: number;
  gy: number;
}

/**
 * A weighted grid in which one moves to the four neighbours. Entering a cell costs its weight, at least 1;
 * weight 0 is a wall. The weights never change, so routes found once may be kept in `routeCache`.
 */
export class GridGraph {
  /** Routes by "start column,start row,end column,end row"; absent before the first search. */
  routeCache?: Map<string, Point[]>;
  readonly width: number;
  readonly height: number;
  /** Column after column, each followed by a wall, with a column of walls at both ends. */
  private readonly weights: Float64Array;

  constructor(columns: readonly ArrayLike<number>[]) {
    this.width = columns.length;
    this.height = columns[0].length;
    this.weights = new Float64Array((this.width + 2) * (this.height + 1));
    for (let gx = 0; gx < this.width; gx++) this.weights.set(columns[gx], this.indexOf(gx, 0));
  }

  /** The cells by column, as a saved battle keeps them. */
  get grid(): { weight: number }[][] {
    return Array.from({ length: this.width }, (_, gx) =>
      Array.from({ length: this.height }, (_, gy) => ({ weight: this.weights[this.indexOf(gx, gy)] })),
    );
  }

  /** The cells of a cheapest way, after the start up to the end; none when there is no way. */
  search(start: GridCell, end: GridCell): GridCell[] {
    const from = this.indexOf(start.gx, start.gy);
    const to = this.indexOf(end.gx, end.gy);
    if (from === to || !this.reaches(from, to, end)) return [];
    const stride = this.height + 1;
    const way: GridCell[] = [];
    for (let cell = to; cell !== from; cell = parent[cell]) {
      way.push({ gx: Math.floor(cell / stride) - 1, gy: cell % stride });
    }
    return way.reverse();
  }

  /** A* with the Manhattan distance; leaves the way in `parent`. */
  private reaches(from: number, to: number, end: GridCell): boolean {
    const { weights } = this;
    const stride = this.height + 1;
    beginSearch(weights.length);
    cost[from] = 0;
    open(from, 0);
    while (openCount > 0) {
      const cell = takeCheapest();
      if (cell === to) return true;
      if (state[cell] === closedMark) continue;
      state[cell] = closedMark;
      for (let side = 0; side < 4; side++) {
        const next = side < 2 ? cell + (side === 0 ? stride : -stride) : cell + (side === 2 ? 1 : -1);
        const weight = weights[next];
        if (weight === 0 || state[next] === closedMark) continue;
        const total = cost[cell] + weight;
        if (state[next] === openMark && total >= cost[next]) continue;
        state[next] = openMark;
        cost[next] = total;
        parent[next] = cell;
        const columns = Math.abs(Math.floor(next / stride) - 1 - end.gx);
        open(next, total + columns + Math.abs((next % stride) - end.gy));
      }
    }
    return false;
  }

  private indexOf(gx: number, gy: number): number {
    return (gx + 1) * (this.height + 1) + gy;
  }
}

// One search runs at a time, so all graphs share these tables. A cell belongs to the running search when its
// state holds one of the two current marks; thus nothing has to be cleared.
let cost = new Float64Array(0);
let parent = new Int32Array(0);
let state = new Int32Array(0);
let openMark = 0;
let closedMark = 1;

// A binary heap of open cells. A cell that was opened again at a lower cost stands in it twice.
let heapCells = new Int32Array(0);
let heapKeys = new Float64Array(0);
let openCount = 0;

function beginSearch(cells: number): void {
  if (cost.length < cells) {
    cost = new Float64Array(cells);
    parent = new Int32Array(cells);
    state = new Int32Array(cells);
    // Each cell is opened at most once from each side.
    heapCells = new Int32Array(4 * cells + 1);
    heapKeys = new Float64Array(4 * cells + 1);
  }
  openMark += 2;
  closedMark += 2;
  openCount = 0;
}

function open(cell: number, key: number): void {
  let hole = openCount++;
  while (hole > 0) {
    const above = (hole - 1) >> 1;
    if (!comesFirst(key, cell, above)) break;
    heapKeys[hole] = heapKeys[above];
    heapCells[hole] = heapCells[above];
    hole = above;
  }
  heapKeys[hole] = key;
  heapCells[hole] = cell;
}

function takeCheapest(): number {
  const cheapest = heapCells[0];
  const last = --openCount;
  const key = heapKeys[last];
  const cell = heapCells[last];
  let hole = 0;
  for (let below = 1; below < last; below = 2 * hole + 1) {
    if (below + 1 < last && comesFirst(heapKeys[below + 1], heapCells[below + 1], below)) below++;
    if (comesFirst(key, cell, below)) break;
    heapKeys[hole] = heapKeys[below];
    heapCells[hole] = heapCells[below];
    hole = below;
  }
  heapKeys[hole] = key;
  heapCells[hole] = cell;
  return cheapest;
}

/** On open ground whole areas promise the same total; the cell that has come furthest leads straight on. */
function comesFirst(key: number, cell: number, place: number): boolean {
  const other = heapKeys[place];
  return key < other || (key === other && cost[cell] > cost[heapCells[place]]);
}
