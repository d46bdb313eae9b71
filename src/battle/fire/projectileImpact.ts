// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Projectile } from '../state/battleTypes';

export function impactProjectile(s: BattleState, p: Projectile): boolean {
  return false;
}
