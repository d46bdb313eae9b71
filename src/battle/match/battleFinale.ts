// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Finale, Team } from '../state/battleTypes';

export function beginFinale(s: BattleState, team: Team | null, reason: Finale['reason']): void {}

export function tickFinale(s: BattleState): void {}
