// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { HistoryBridge, HistoryUIHandle } from './historyHandles';

export function mountLibrary(bridge: HistoryBridge): HistoryUIHandle | null {
  return null;
}
