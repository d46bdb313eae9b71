import type { Point, Team } from './geometryTypes';
import type { Losses } from './lossTypes';
import type { WeaponKind } from './projectileTypes';

/** Where a blow came from. */
export interface DamageContext {
  kind?: WeaponKind | 'crush';
  sourceTeam?: Team;
  /** The shooter is of team 0 or seen by team 0. */
  sourceKnown?: boolean;
  impact?: Point;
  /** Whether a soldier may save himself by taking cover. */
  allowCover?: boolean;
}

export interface DamageResult {
  applied: number;
  killed: boolean;
  losses: Losses;
  covered?: boolean;
}
