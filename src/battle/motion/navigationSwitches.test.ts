/*
 * Switches collision mode, navigation profile and single test rules on a battle, and checks the
 * settings, the runtime and the routes that come of it. Refused values must leave the state as it
 * was.
 */
import { expect, test } from 'vitest';
import type { CollisionMode, NavigationProfile } from '../../records/battleTypes';
import { desktopRuntime, phoneRuntime } from '../../rules/collision/runtimes';
import { step } from '../match/battleStep';
import { create } from '../state/createBattle';
import { deploySupport } from '../support/supportSupply';
import { arrive } from '../testing/openedBattle';
import { emptyMatch } from '../testing/smallMatch';
import { isTravelling } from './journey';
import { setCollisionMode, setNavigationProfile, setNavigationTest } from './navigationSwitches';

test('a test rule changes alone, and everybody is routed again', () => {
  const s = create();
  s.units[0].goal = { x: 2265, y: 1170 };
  expect(setNavigationTest(s, 'dangerRadius', false)).toBe(true);
  expect(s.navigationTests).toEqual({ barracksPassThrough: true, dangerRadius: false });
  expect(s).toMatchObject({ dangerRadius: false, barracksPassThrough: true });
  // No step runs in this test, so the route to the new goal has to be there as soon as the switch
  // returns.
  expect(s.units[0].path.at(-1)).toMatchObject({ x: 2265, y: 1170 });
});

// Starts from the phone profile, whose set of test rules is empty, so the rule switched on
// afterwards is the only one in the set, and dangerRadius stays off.
test('the phone profile has no test rules; switching one on leaves the profile', () => {
  const s = create();
  expect(setNavigationProfile(s, 'mobile-reserved', 'basic')).toBe(true);
  expect(s).toMatchObject({ navigationTests: {}, barracksPassThrough: false, collisionMode: 'basic' });
  expect(s.physicsRuntime).toBe(phoneRuntime);
  setNavigationTest(s, 'barracksPassThrough', true);
  expect(s).toMatchObject({ navigationProfile: 'desktop', barracksPassThrough: true, dangerRadius: false });
  expect(s.navigationTests).toEqual({ barracksPassThrough: true });
  expect(s.physicsRuntime).toBe(desktopRuntime);
});

test('a gun that stands can go on firing: on its way it would be silent', () => {
  const s = emptyMatch();
  deploySupport(s, { id: 'A1', type: 'artillery', team: 0, era: '1970', battery: 1 });
  const [gun] = s.supportUnits;
  arrive([gun]);
  gun.supportStage = 'ready';
  setCollisionMode(s, 'spatial');
  // One step after the switch, so that a route requested by it would have had its turn. A gun
  // still waiting for a route counts as travelling too.
  step(s, 0.05);
  expect(isTravelling(gun)).toBe(false);
});

test('unknown settings are refused and change nothing', () => {
  const s = create();
  // A deep copy, so that changes within nested records show up in the last comparison as well.
  const before = structuredClone({ ...s });
  expect(setCollisionMode(s, 'fast' as CollisionMode)).toBe(false);
  expect(setNavigationProfile(s, 'tablet' as NavigationProfile)).toBe(false);
  // The profile is valid here and only the mode isn't: the call mustn't apply one half.
  expect(setNavigationProfile(s, 'desktop', 'fast' as CollisionMode)).toBe(false);
  // Plain objects inherit this name, so a careless lookup among the rules would find it.
  expect(setNavigationTest(s, 'constructor' as 'dangerRadius', true)).toBe(false);
  expect({ ...s }).toEqual(before);
});
