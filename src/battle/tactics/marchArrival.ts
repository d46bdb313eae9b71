// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, Formation, Point } from '../state/battleTypes';

export function settleFormation(s: BattleState, f: Formation, c: Point): void {}

export function marchProgress(s: BattleState, f: Formation, members: Actor[], final: boolean): boolean {
  return false;
}
