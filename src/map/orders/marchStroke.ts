// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Point } from '../../battle/state/battleTypes';
import type { BattlePage } from '../../page/pageState';

export function marchEnabled(page: BattlePage): boolean {
  return false;
}

/** A press starts a stroke; `sampleMarch` continues it. */
export function startMarch(page: BattlePage, point: Point): void {}

export function sampleMarch(page: BattlePage, point: Point, last = false): void {}

export function finishMarch(page: BattlePage, event: PointerEvent): void {}

export function dropMarch(page: BattlePage): void {}
