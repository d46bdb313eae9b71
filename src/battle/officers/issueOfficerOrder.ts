// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Formation, OfficerPlan } from '../state/battleTypes';

export function officerOrder(s: BattleState, f: Formation, plan: OfficerPlan): void {}
