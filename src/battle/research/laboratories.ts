// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Team } from '../state/battleTypes';

/** Seconds that an engineer needs for a laboratory. */
export const LAB_BUILD_SECONDS = 30;

export function updateLaboratories(s: BattleState, dt: number): void {}

export function damageResearch(s: BattleState, id: string, damage = 25): boolean {
  return false;
}

export function teamProgress(s: BattleState, team: Team): number {
  return 0;
}
