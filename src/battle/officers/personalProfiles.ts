// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Formation, OwnerId, PersonalProfile, Point, Team } from '../state/battleTypes';

export function applyPersonal(
  s: BattleState,
  team: Team,
  owner: OwnerId,
  value: unknown,
  initial = false,
): PersonalProfile {
  return {};
}

export function personalMove(
  s: BattleState,
  f: Formation,
  target: Point,
  wings?: readonly Point[] | null,
  hold = false,
): void {}

export function restorePersonal(s: BattleState, f: Formation): void {}
