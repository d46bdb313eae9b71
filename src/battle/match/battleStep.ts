// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState } from '../state/battleTypes';

export function step(s: BattleState, dt: number): void {}

export function advance(s: BattleState, seconds: number): void {}

export function stepDelegated(s: BattleState, dt: number): void {}
