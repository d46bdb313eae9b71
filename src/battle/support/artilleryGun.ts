// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState } from '../state/battleTypes';

/** Stages and point defence of every gun: the part of a step before the salvos. */

export function artilleryStages(s: BattleState, support: readonly Actor[]): void {}

export function artillerySalvos(s: BattleState, support: readonly Actor[]): void {}
