import type { BattleState, Point, Team } from '../state/battleTypes';

/** Whoever or whatever looks around. Without a range above 0 it sees nothing. */
export interface Observer extends Point {
  team?: Team;
  visionRange: number;
  /** Looks down from a flyover. */
  skyTrail?: boolean;
}

const CELL = 400;

/** The observers by the cells that their sight can reach, so that a point is compared with those near it only. */
interface Coverage {
  observers: readonly Observer[];
  /** By observer: place and squared range. */
  xs: Float64Array;
  ys: Float64Array;
  reaches: Float64Array;
  cells: Map<number, number[]>;
}

/** Answers whether any of the observers sees a point. */
export function coverageQuery(s: BattleState, observers: readonly Observer[]): (point: Point) => boolean {
  const coverage = coverageOf(observers);
  return (point) => isCovered(s, coverage, point);
}

function isCovered(s: BattleState, coverage: Coverage, point: Point): boolean {
  const { x, y } = point;
  const near = coverage.cells.get(cellKey(Math.floor(x / CELL), Math.floor(y / CELL)));
  if (!near) return false;
  const { observers, xs, ys, reaches } = coverage;
  for (let i = 0; i < near.length; i++) {
    const observer = near[i];
    const dx = xs[observer] - x;
    const dy = ys[observer] - y;
    if (dx * dx + dy * dy > reaches[observer]) continue;
    if (s.physicsRuntime.clearSight(s, observers[observer], point)) return true;
  }
  return false;
}

function coverageOf(observers: readonly Observer[]): Coverage {
  const xs = new Float64Array(observers.length);
  const ys = new Float64Array(observers.length);
  const reaches = new Float64Array(observers.length);
  const cells = new Map<number, number[]>();
  for (let i = 0; i < observers.length; i++) {
    const { x, y, visionRange } = observers[i];
    if (!(visionRange > 0)) continue;
    xs[i] = x;
    ys[i] = y;
    reaches[i] = visionRange * visionRange;
    const right = Math.floor((x + visionRange) / CELL);
    const bottom = Math.floor((y + visionRange) / CELL);
    const top = Math.floor((y - visionRange) / CELL);
    for (let cx = Math.floor((x - visionRange) / CELL); cx <= right; cx++) {
      for (let cy = top; cy <= bottom; cy++) {
        const key = cellKey(cx, cy);
        const cell = cells.get(key);
        if (cell) cell.push(i);
        else cells.set(key, [i]);
      }
    }
  }
  return { observers, xs, ys, reaches, cells };
}

function cellKey(cx: number, cy: number): number {
  return (cx + 128) * 256 + cy + 128;
}
