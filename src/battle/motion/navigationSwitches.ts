/*
 * Switches a battle between rules of movement and sight, and brings what depends on them up to
 * date. A change of profile or test rule drops cached collision data, chooses the runtime and ends
 * in setCollisionMode, which asks that runtime to take the mode and then routes the living actors
 * again. So the new runtime has to be in place before that last call.
 */
import type { BattleState, CollisionMode, NavigationProfile } from '../../records/battleTypes';
import { COLLISION_MODES } from '../../rules/collision/collisionModes';
import { desktopRuntime, phoneRuntime, runtimeFor } from '../../rules/collision/runtimes';
import { updateVision } from '../sight/vision';
import { livingActors } from '../state/forces';
import { resetNavigationTests } from './navigationReset';
import { redirect } from './routeRequests';

const PROFILES: readonly unknown[] = ['desktop', 'mobile-reserved'];
const TESTS: readonly unknown[] = ['barracksPassThrough', 'dangerRadius'];

/** Every actor is routed again: what was in his way may no longer be, and the other way round. */
export function setCollisionMode(s: BattleState, mode: CollisionMode): boolean {
  if (!s.physicsRuntime.setMode(s, mode)) return false;
  for (const a of livingActors(s)) if (a.goal) redirect(s, a, a.goal, a.avoidVision);
  return true;
}

export function setNavigationProfile(
  s: BattleState,
  navigationProfile: NavigationProfile,
  collision: CollisionMode = s.collisionMode,
): boolean {
  // Both values are checked before anything is written, so a refusal here leaves the battle as it
  // was.
  if (!PROFILES.includes(navigationProfile) || !COLLISION_MODES.includes(collision)) return false;
  clearCollisionCaches(s);
  s.navigationProfile = navigationProfile;
  s.physicsRuntime = runtimeFor(navigationProfile);
  if (navigationProfile === 'mobile-reserved') {
    s.barracksPassThrough = false;
    s.dangerRadius = false;
    s.navigationTests = {};
  }
  resetNavigationTests(s);
  return setCollisionMode(s, collision);
}

/** The test rules belong to the desktop profile; switching one leaves the phone's. */
export function setNavigationTest(
  s: BattleState,
  key: 'barracksPassThrough' | 'dangerRadius',
  value: boolean,
): boolean {
  if (!TESTS.includes(key)) return false;
  // Under the phone profile routeRules picks the reserved rules, which don't read these flags, so
  // the switch would change no route.
  if (s.navigationProfile === 'mobile-reserved') s.navigationProfile = 'desktop';
  s.navigationTests = { ...s.navigationTests, [key]: Boolean(value) };
  s.physicsRuntime = desktopRuntime;
  s[key] = Boolean(value);
  clearCollisionCaches(s);
  resetNavigationTests(s);
  return setCollisionMode(s, s.collisionMode);
}

export function setSightBlocking(s: BattleState, value: boolean): void {
  s.sightBlocking = Boolean(value);
  // Goes before updateVision, which could otherwise work from sight lines cached under the old
  // setting.
  s.physicsRuntime.clearSightCache(s);
  updateVision(s);
}

function clearCollisionCaches(s: BattleState): void {
  desktopRuntime.clear(s);
  phoneRuntime.clear(s);
}
