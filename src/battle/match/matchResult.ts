// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, EndReason } from '../state/battleTypes';

export function evaluateMatch(s: BattleState, reason?: EndReason): void {}

export function surrender(s: BattleState): boolean {
  return false;
}

export function finishDeparture(s: BattleState, won: boolean, disconnected = false): boolean {
  return false;
}

export function displayName(value: unknown): string {
  return typeof value === 'string' ? value : '';
}
