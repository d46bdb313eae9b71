// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState } from '../state/battleTypes';

export function tactics(s: BattleState): void {}
