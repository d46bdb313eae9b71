// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Formation } from '../state/battleTypes';

export function jointTactics(s: BattleState, f: Formation): void {}
