// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState } from '../state/battleTypes';

export function exitBarracks(s: BattleState, a: Actor, dt: number): boolean {
  return false;
}
