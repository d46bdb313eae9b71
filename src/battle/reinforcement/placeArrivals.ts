// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, Formation } from '../state/battleTypes';

export function fillReinforcementSlots(s: BattleState, f: Formation, arriving: Actor[]): void {}
