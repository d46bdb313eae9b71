import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import type { BattleState, Point, Team } from '../state/battleTypes';

/** Whoever or whatever looks around. Without a range above 0 it sees nothing. */
export interface Observer extends Point {
  team?: Team;
  visionRange: number;
  /** Looks down from a flyover. */
  skyTrail?: boolean;
}

const CELL = 256;
const COLUMNS = Math.ceil(WIDTH / CELL);
const ROWS = Math.ceil(HEIGHT / CELL);

/** The observers by the cells that their sight can reach, so that a point is compared with those near it only. */
interface Coverage {
  observers: readonly Observer[];
  /** By observer: place and squared range. */
  xs: Float64Array;
  ys: Float64Array;
  reaches: Float64Array;
  /** The numbers of the observers, cell by cell, and where those of each cell begin. */
  near: Int32Array;
  starts: Int32Array;
  /** Who saw the last point that was seen: he mostly sees its neighbours too. */
  last: number;
}

/** Answers whether any of the observers sees a point. */
export function coverageQuery(s: BattleState, observers: readonly Observer[]): (point: Point) => boolean {
  const coverage = coverageOf(observers);
  return (point) => isCovered(s, coverage, point);
}

function isCovered(s: BattleState, coverage: Coverage, point: Point): boolean {
  const { x, y } = point;
  const { xs, ys, reaches, near, starts, last } = coverage;
  if (last >= 0 && (xs[last] - x) ** 2 + (ys[last] - y) ** 2 <= reaches[last]) {
    if (s.physicsRuntime.clearSight(s, coverage.observers[last], point)) return true;
  }
  const cell = rowOf(y) * COLUMNS + columnOf(x);
  for (let i = starts[cell]; i < starts[cell + 1]; i++) {
    const observer = near[i];
    const dx = xs[observer] - x;
    const dy = ys[observer] - y;
    if (dx * dx + dy * dy > reaches[observer]) continue;
    if (!s.physicsRuntime.clearSight(s, coverage.observers[observer], point)) continue;
    coverage.last = observer;
    return true;
  }
  return false;
}

function coverageOf(observers: readonly Observer[]): Coverage {
  const count = observers.length;
  const xs = new Float64Array(count);
  const ys = new Float64Array(count);
  const reaches = new Float64Array(count);
  const starts = new Int32Array(COLUMNS * ROWS + 1);
  for (let i = 0; i < count; i++) {
    const { x, y, visionRange } = observers[i];
    if (!(visionRange > 0)) continue;
    xs[i] = x;
    ys[i] = y;
    reaches[i] = visionRange * visionRange;
    const right = columnOf(x + visionRange);
    const bottom = rowOf(y + visionRange);
    for (let row = rowOf(y - visionRange); row <= bottom; row++) {
      for (let column = columnOf(x - visionRange); column <= right; column++)
        starts[row * COLUMNS + column]++;
    }
  }
  // Each cell's start first stands at its end and moves down as the cell fills.
  for (let cell = 1; cell < starts.length; cell++) starts[cell] += starts[cell - 1];
  const near = new Int32Array(starts[starts.length - 1]);
  for (let i = count - 1; i >= 0; i--) {
    const { visionRange } = observers[i];
    if (!(visionRange > 0)) continue;
    const right = columnOf(xs[i] + visionRange);
    const bottom = rowOf(ys[i] + visionRange);
    for (let row = rowOf(ys[i] - visionRange); row <= bottom; row++) {
      for (let column = columnOf(xs[i] - visionRange); column <= right; column++) {
        near[--starts[row * COLUMNS + column]] = i;
      }
    }
  }
  return { observers, xs, ys, reaches, near, starts, last: -1 };
}

/** Whoever is off the map is filed and looked for in its outermost cells. */
function rowOf(y: number): number {
  return Math.max(0, Math.min(ROWS - 1, Math.floor(y / CELL)));
}

function columnOf(x: number): number {
  return Math.max(0, Math.min(COLUMNS - 1, Math.floor(x / CELL)));
}
