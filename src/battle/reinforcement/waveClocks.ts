// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState } from '../state/battleTypes';

export function updateReinforcementClocks(s: BattleState, dt: number): void {}

export function reinforce(s: BattleState): boolean {
  return false;
}
