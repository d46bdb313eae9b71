// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState } from '../state/battleTypes';

export function updateOrphans(s: BattleState): void {}

export function updateFormationMerges(s: BattleState, groups: Map<string, Actor[]>): void {}
