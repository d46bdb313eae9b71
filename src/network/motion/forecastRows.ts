import { distance } from './poses';

/** Where an actor will be: seconds of the battle, x, y, and unless there are only positions, z and heading. */
export type ForecastRow = readonly number[];

export interface ForecastRules {
  positionsOnly: boolean;
  /** It goes on until the battle is over. */
  untilResult: boolean;
  /** Seconds of the battle. */
  base: number;
  until: number;
}

/** Seconds that a forecast may reach ahead. */
export function longestReach({ untilResult, positionsOnly }: ForecastRules): number {
  if (untilResult) return 21600.001;
  return positionsOnly ? 8.001 : 2.001;
}

function mostRows({ untilResult, positionsOnly }: ForecastRules): number {
  if (untilResult) return 24000;
  return positionsOnly ? 81 : 21;
}

const TOLERANCE = 0.00001;

export function areRows(rows: unknown, rules: ForecastRules): rows is ForecastRow[] {
  if (!Array.isArray(rows) || rows.length < 2 || rows.length > mostRows(rules)) return false;
  const cells = rules.positionsOnly ? 3 : 5;
  let last = Number.NEGATIVE_INFINITY;
  for (const row of rows) {
    if (!Array.isArray(row) || row.length !== cells || !row.every(Number.isFinite)) return false;
    const [time] = row;
    if (time <= last || time < rules.base || time > rules.until + TOLERANCE) return false;
    last = time;
  }
  return true;
}

/**
 * Writes where the rows are at a time into `pose`, by slots of `POSE`. Answers the row that this time leads to, from
 * which the next look may begin, or 0 when the rows don't cover it.
 */
export function poseAt(rows: readonly ForecastRow[], time: number, pose: number[], begin = 1): number {
  if (time < rows[0][0] || time > rows[rows.length - 1][0]) return 0;
  let next = begin > 1 && time > rows[begin - 1][0] ? begin : 1;
  while (rows[next][0] < time) next++;
  const earlier = rows[next - 1];
  const later = rows[next];
  const t = (time - earlier[0]) / (later[0] - earlier[0]);
  for (let i = 1; i < later.length; i++) pose[i - 1] = earlier[i] + distance(i - 1, earlier[i], later[i]) * t;
  return next;
}
