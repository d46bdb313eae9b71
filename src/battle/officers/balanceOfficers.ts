// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Era, OwnerId } from '../state/battleTypes';

export interface BalanceOptions {
  era?: Era;
  sourceId?: string;
  handover?: boolean;
  hosted?: boolean;
}

export function balanceOfficers(s: BattleState, owner?: OwnerId, options: BalanceOptions = {}): boolean {
  return false;
}
