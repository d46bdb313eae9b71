import type { BattlePage } from '../../page/pageState';

/** Markers belong to the battle that is fought: a replay covers them, and the clean view does without them. */
export function markersShown({ cleanView, state }: BattlePage): boolean {
  return !cleanView && !state.isReplay;
}
