// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, Formation, Point, StationSlot } from '../state/battleTypes';

export function assignFormation(
  s: BattleState,
  f: Formation,
  center?: Point | null,
  preserve = false,
  wings?: readonly Point[] | null,
): void {}

export function rememberStation(f: Formation, u: Actor, point: Point): StationSlot {
  throw new Error('not built yet: rememberStation');
}
