// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Visible } from '../../page/handles/visible';
import type { BattlePage } from '../../page/pageState';

/** The one predicate of the frame. Whoever changes fog, battle or sight calls `forgetVisibility`. */
export function renderVisibility(page: BattlePage): Visible {
  return () => true;
}

export function forgetVisibility(page: BattlePage): void {
  page.visibilityFrame = null;
}
