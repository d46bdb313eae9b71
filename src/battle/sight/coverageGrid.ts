import type { BattleState, Point, Team } from '../../records/battleTypes';
import {
  FIELD_PARTS,
  type FieldPart,
  fieldPartAt,
  squaredGap,
  squaredGapBetween,
} from '../../rules/battlefield/fieldParts';

/** Whoever or whatever looks around. Without a range above 0 it sees nothing. */
export interface Observer extends Point {
  team?: Team;
  visionRange: number;
  /** Looks down from a flyover. */
  skyTrail?: boolean;
}

/** The observers, and for each part of the field that was asked about those whose sight reaches it. */
interface Coverage {
  observers: readonly Observer[];
  /** By observer: place and squared range. */
  xs: Float64Array;
  ys: Float64Array;
  reaches: Float64Array;
  lookouts: Lookout[];
  /** By part: the numbers of its observers found so far, and the lookout to go on with. */
  near: (number[] | undefined)[];
  next: Int32Array;
  /** Who saw the last point that was seen: he mostly sees its neighbours too. */
  last: number;
}

/** The observers who stand in one part of the field. */
interface Lookout {
  part: FieldPart;
  members: number[];
  /** The squared range of the one who sees farthest. */
  reach: number;
}

/** Answers whether any of the observers sees a point. */
export function coverageQuery(s: BattleState, observers: readonly Observer[]): (point: Point) => boolean {
  const coverage = coverageOf(observers);
  return (point) => isCovered(s, coverage, point);
}

function isCovered(s: BattleState, coverage: Coverage, point: Point): boolean {
  const { lookouts, near, next, last } = coverage;
  if (last >= 0 && sees(s, coverage, last, point)) return true;
  const part = fieldPartAt(point.x, point.y);
  const found = near[part] ?? [];
  near[part] = found;
  if (isSeenByOne(s, coverage, found, 0, point)) return true;
  // Most points are seen by one of the first whose sight reaches their part: the others needn't be looked for.
  while (next[part] < lookouts.length) {
    const known = found.length;
    findObservers(coverage, lookouts[next[part]++], FIELD_PARTS[part], found);
    if (isSeenByOne(s, coverage, found, known, point)) return true;
  }
  return false;
}

function isSeenByOne(
  s: BattleState,
  coverage: Coverage,
  candidates: readonly number[],
  from: number,
  point: Point,
): boolean {
  for (let i = from; i < candidates.length; i++) {
    if (!sees(s, coverage, candidates[i], point)) continue;
    coverage.last = candidates[i];
    return true;
  }
  return false;
}

function sees(s: BattleState, coverage: Coverage, observer: number, point: Point): boolean {
  const dx = coverage.xs[observer] - point.x;
  const dy = coverage.ys[observer] - point.y;
  if (dx * dx + dy * dy > coverage.reaches[observer]) return false;
  return s.physicsRuntime.clearSight(s, coverage.observers[observer], point);
}

/** Adds those of a lookout whose sight reaches the part. */
function findObservers(
  { xs, ys, reaches }: Coverage,
  lookout: Lookout,
  part: FieldPart,
  found: number[],
): void {
  if (squaredGapBetween(part, lookout.part) > lookout.reach) return;
  for (const observer of lookout.members) {
    if (squaredGap(part, xs[observer], ys[observer]) <= reaches[observer]) found.push(observer);
  }
}

function coverageOf(observers: readonly Observer[]): Coverage {
  const count = observers.length;
  const xs = new Float64Array(count);
  const ys = new Float64Array(count);
  const reaches = new Float64Array(count);
  const lookouts: Lookout[] = [];
  const lookoutOf: (Lookout | undefined)[] = new Array(FIELD_PARTS.length);
  for (let i = 0; i < count; i++) {
    const { x, y, visionRange } = observers[i];
    if (!(visionRange > 0)) continue;
    xs[i] = x;
    ys[i] = y;
    reaches[i] = visionRange * visionRange;
    const part = fieldPartAt(x, y);
    let lookout = lookoutOf[part];
    if (!lookout) {
      lookout = { part: FIELD_PARTS[part], members: [], reach: 0 };
      lookoutOf[part] = lookout;
      lookouts.push(lookout);
    }
    lookout.members.push(i);
    lookout.reach = Math.max(lookout.reach, reaches[i]);
  }
  const near = new Array(FIELD_PARTS.length);
  const next = new Int32Array(FIELD_PARTS.length);
  return { observers, xs, ys, reaches, lookouts, near, next, last: -1 };
}
