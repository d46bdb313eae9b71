// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from './pageState';

export function beginPointsMatch(page: BattlePage, identity?: string | null): void {}

export function finishDeparture(
  page: BattlePage,
  won: boolean,
  disconnected = false,
  teammateLeft = false,
): void {}
