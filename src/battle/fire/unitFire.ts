// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, Formation } from '../state/battleTypes';
import type { Target } from './combatTargets';

export function fireUnit(s: BattleState, a: Actor, target: Target | null): void {}

export function fireFormation(s: BattleState, f: Formation): void {}

export function unitFire(s: BattleState): void {}
