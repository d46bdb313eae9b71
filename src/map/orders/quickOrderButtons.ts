// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

import type { PendingDefense } from '../../page/handles/panelHandles';
import type { BattlePage } from '../../page/pageState';

/** Makes the hidden buttons `quickDefend` and `quickOfficer`. */
export function mountQuickButtons(page: BattlePage): void {}

/** The commit step of the quick defence. */
export function commitQuickDefense(
  page: BattlePage,
  pending: PendingDefense,
  heading: number,
): boolean | undefined {
  return undefined;
}
