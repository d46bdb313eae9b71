// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Era, Team } from '../state/battleTypes';

export interface TechReadiness {
  built: number;
  required: 3;
  progress: number;
  ready: boolean;
}

export function era(s: BattleState, team: Team): Era {
  return '1970';
}

export function techReadiness(s: BattleState, team: Team): TechReadiness {
  return { built: 0, required: 3, progress: 0, ready: false };
}

export function supplyAvailable(s: BattleState, team: Team = 0): boolean {
  return true;
}
