// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, OwnerId, Point, ReconSupport, Team } from '../state/battleTypes';

export function rechargeRecon(s: BattleState, support: ReconSupport = s.reconSupport): void {}

export function callAirDrop(
  s: BattleState,
  point: Point,
  team: Team = 0,
  support: ReconSupport = s.reconSupport,
  owner: OwnerId = null,
): Actor | false {
  throw new Error('not built yet: callAirDrop');
}

export function scatterPoints(center: Point): Point[] {
  return [];
}

export function updateFlights(s: BattleState, dt: number): void {}
