// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, DemolitionObjective, Point } from '../state/battleTypes';

export type Objective = DemolitionObjective;

export function formDemolitionSquads(s: BattleState): Objective[] {
  return [];
}

export function demolition(s: BattleState, a: Actor, objectives: readonly Objective[]): boolean {
  return false;
}

export function retreatCharge(
  s: BattleState,
  planter: Actor,
  objective: Point & { id: string },
  home: Point,
): void {}
