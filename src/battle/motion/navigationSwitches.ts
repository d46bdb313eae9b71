// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, CollisionMode, NavigationProfile } from '../state/battleTypes';

export function setCollisionMode(s: BattleState, mode: CollisionMode): boolean {
  return false;
}

export function setNavigationProfile(
  s: BattleState,
  navigationProfile: NavigationProfile,
  collision: CollisionMode = s.collisionMode,
): boolean {
  return false;
}

export function setNavigationTest(
  s: BattleState,
  key: 'barracksPassThrough' | 'dangerRadius',
  value: boolean,
): boolean {
  return false;
}

export function setSightBlocking(s: BattleState, value: boolean): void {}
