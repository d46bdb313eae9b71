// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState } from '../state/battleTypes';

export function delegate(s: BattleState, persona?: string): boolean {
  return false;
}

export function distributeHosted(s: BattleState): void {}

export function delegateOrders(s: BattleState): void {}
