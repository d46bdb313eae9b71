// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

import type { HistoryBridge } from '../replay/library/historyHandles';
import type { BattlePage } from './pageState';

/** How a replay takes the screen and gives it back. */
export function replayBridge(page: BattlePage): HistoryBridge | null {
  return null;
}

/** Ends a replay that is shown; whatever replaces or resumes the battle on display calls it first. */
export function leaveReplay(page: BattlePage): void {
  page.historyUI?.leaveReplay();
}
