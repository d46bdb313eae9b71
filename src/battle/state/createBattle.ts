// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState } from './battleTypes';

export function create(seed = 20260927): BattleState {
  throw new Error('not built yet: create');
}
