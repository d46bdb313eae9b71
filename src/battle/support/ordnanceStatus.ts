// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Era } from '../state/battleTypes';

export interface OrdnanceStatus {
  [field: string]: unknown;
}

export function ordnanceStatus(
  s: BattleState,
  type: 'artillery' | 'rocket',
  groupEra: Era | null = null,
): OrdnanceStatus {
  return {};
}
