// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, ScoreTable } from '../state/battleTypes';

export function battleScore(s: BattleState): ScoreTable {
  throw new Error('not built yet: battleScore');
}
