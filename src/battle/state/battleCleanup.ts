// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState } from './battleTypes';

export function cleanDead(s: BattleState): void {}

export function cleanup(s: BattleState, caches = false): number {
  return 0;
}

export function dispose(s: BattleState): void {}
