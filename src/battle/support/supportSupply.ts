// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, Point, SupportCount, SupportOrder, Team } from '../state/battleTypes';

export function supportFor(s: BattleState, team: Team = 0): Actor[] {
  return [];
}

export function replenishSupport(s: BattleState, team: Team = 0): SupportCount {
  return { artillery: 0, rocket: 0 };
}

export function deploySupport(s: BattleState, order: SupportOrder, team: Team = 0): boolean {
  return false;
}

export function rearPosition(
  s: BattleState,
  ignore: string | null = null,
  old: Point | null = null,
  team: Team = 0,
): Point | null {
  return null;
}
