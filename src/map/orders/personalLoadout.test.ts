/*
 * Checks the way from a mark on the map to an officer's regiment: the loadout is applied, an
 * officer gets the regiment, the player marks a target, and the battle is stepped until the
 * regiment's goal lies there.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { assignOfficer } from '../../battle/officers/assignOfficer';
import { formation, openedBattle } from '../../battle/testing/openedBattle';
import type { BattlePage } from '../../page/pageState';
import { distance } from '../../rules/distances';
import { sanitize } from '../../rules/loadout/cleanLoadout';
import { fakeDocument, testPage } from '../../session/testing/testPage';
import { mapSignal } from '../signals/mapSignals';
import { applyPersonalCurrent } from './personalLoadout';

beforeEach(() => {
  fakeDocument();
});
afterEach(() => {
  vi.unstubAllGlobals();
});

test('a regiment under an officer goes for what the player marks afterwards', () => {
  const officers = [{ level: 6, unlocked: 6, strategies: Array(6).fill(true) }];
  const account = { loadout: () => sanitize({ officers }) } as BattlePage['account'];
  const s = openedBattle(2);
  const page = testPage(s, { account });
  applyPersonalCurrent(page, account.loadout());
  assignOfficer(s, 'wing_2');
  const led = formation(s, 'wing_2');
  const target = { x: 2600, y: 700 };
  // A missing goal counts as infinitely far, so it can never pass the last check.
  const missedBy = () => (led.goal ? distance(led.goal, target) : Number.POSITIVE_INFINITY);
  // The goal has to start far off, otherwise the last check could hold without the mark having
  // done anything.
  expect(missedBy()).toBeGreaterThan(1000);

  mapSignal(page, { kind: 'target', markerId: 'mine', player: 'local', color: 'red', ...target });
  // 60 steps of 0.05 make 3 units of battle time for the officer to react.
  for (let i = 0; i < 60; i += 1) M.step(s, 0.05);
  expect(missedBy()).toBeLessThan(20);
});
