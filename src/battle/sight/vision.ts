// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, DeathVision, Lab, Point, Team } from '../state/battleTypes';

export type Observer = Point & { team?: Team; visionRange: number };

export function observed(s: BattleState, point: Point): boolean {
  return false;
}

export function visibilityQuery(
  s: BattleState,
  team: Team = 0,
  actors?: readonly Observer[],
): (point: Point) => boolean {
  return () => false;
}

export function updateVision(s: BattleState): void {}

export function retainedVision(s: BattleState, team: Team): DeathVision[] {
  return [];
}

export function labVisionRange(lab: Lab): number {
  return 0;
}
