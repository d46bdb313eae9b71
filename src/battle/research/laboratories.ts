// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Team } from '../state/battleTypes';

export function updateLaboratories(s: BattleState, dt: number): void {}

export function damageResearch(s: BattleState, id: string, damage = 25): boolean {
  return false;
}

export function teamProgress(s: BattleState, team: Team): number {
  return 0;
}
