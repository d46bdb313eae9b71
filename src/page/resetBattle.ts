// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from './pageState';

export function resetMatch(
  page: BattlePage,
  show?: (page: BattlePage) => void,
  replaceNetwork = false,
): void {}
