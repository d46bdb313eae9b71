// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { MapClickPlacement, Point } from '../../battle/state/battleTypes';
import type { BattlePage } from '../../page/pageState';

/** True: taken. False: refused. Nothing: there was nothing to do. */
export function commitMapOrder(
  page: BattlePage,
  point: Point,
  placement?: MapClickPlacement,
): boolean | undefined {
  return undefined;
}
