// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState } from '../state/battleTypes';

export function processPaths(s: BattleState, budget = 64): void {}
