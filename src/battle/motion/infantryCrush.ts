// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, Point } from '../state/battleTypes';

export interface TankMotion {
  tank: Actor;
  from: Point;
}

export function crushInfantry(s: BattleState, motions: readonly TankMotion[]): void {}
