// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState } from '../state/battleTypes';

/** The victims of a step's impacts by place, built when the first impact is due. */
export interface ImpactSpace {
  time: number;
  count: number;
  index: unknown;
  shields: Actor[];
}

export function impactIndex(s: BattleState): ImpactSpace {
  throw new Error('not built yet: impactIndex');
}

/** Forgets the index of the last step. */

export function forgetImpactIndex(s: BattleState): void {}

export function projectilePass(s: BattleState): void {}
