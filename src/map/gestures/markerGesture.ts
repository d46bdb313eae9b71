// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Point } from '../../battle/state/battleTypes';
import type { BattlePage } from '../../page/pageState';

export function finishMarkerGesture(page: BattlePage, commit: boolean, point?: Point): boolean {
  return false;
}
