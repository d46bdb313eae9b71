// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState } from '../state/battleTypes';

export function enemyFire(s: BattleState): void {}

export function simulateUnknownAttack(s: BattleState, id?: string): boolean {
  return false;
}
