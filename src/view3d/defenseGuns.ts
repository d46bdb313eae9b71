// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Point, Point3, Projectile } from '../battle/state/battleTypes';
import type { Terrain } from '../rules/battlefield/terrainModule';

/** A gun on a barracks or an upgraded laboratory, for a moment. Shared by all who draw it: read only. */
export interface DefenseGun {
  id: string;
  base: Point;
  from: Point3;
  aim: number;
  active: boolean;
  angle: number;
  tilt: number;
  rounds: { from: Point3; to: Point3; width: number; color: string }[];
}

export function sample(
  state: BattleState,
  terrain: Terrain,
  projectiles: readonly Projectile[],
): readonly DefenseGun[] {
  return [];
}
