// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, ReinforceMode } from '../state/battleTypes';

export function redistribute(s: BattleState, mode: ReinforceMode): void {}
