// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, Era, Point, Team } from '../state/battleTypes';

export function addScout(
  s: BattleState,
  origin: Point,
  target: Point,
  source: Actor['source'],
  scoutEra?: Era,
  team: Team = 0,
): Actor {
  throw new Error('not built yet: addScout');
}
