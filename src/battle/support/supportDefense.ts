// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

import type { Target } from '../fire/combatTargets';
import type { Actor, BattleState } from '../state/battleTypes';

export function supportDefense(s: BattleState, support: readonly Actor[], targets: Iterable<Target>): void {}
