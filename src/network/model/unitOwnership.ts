// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, Team } from '../../battle/state/battleTypes';

export function birthIdentity<T extends Partial<Actor>>(s: BattleState, data: T): T {
  return data;
}

export function nextOwner(s: BattleState, team: Team, kind: string): string | null {
  return null;
}
