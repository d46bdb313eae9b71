// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Era } from '../state/battleTypes';

export function setCount(s: BattleState, n: number, groupEra: Era = s.activeEra): boolean {
  return false;
}

export function setActiveEra(s: BattleState, groupEra: Era): boolean {
  return false;
}

export function ensureEra(s: BattleState, groupEra: Era): void {}
