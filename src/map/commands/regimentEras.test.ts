/*
 * Takes one battle through three calls of followRegiments and changes only its units and input
 * mode between them.
 */
import { expect, test } from 'vitest';
import { openedBattle } from '../../battle/testing/openedBattle';
import { testPage } from '../../session/testing/testPage';
import { followRegiments } from './regimentEras';

test('the panel turns to 2030 with the last regiment of 1970, but not while a point for the guns is chosen', () => {
  const s = openedBattle(2);
  const [old, modern] = s.formations;
  modern.era = '2030';
  s.inputMode = { kind: 'none' };
  const page = testPage(s);
  followRegiments(page);
  expect(s.activeEra).toBe('1970');

  // From here on 1970 has nobody left, yet the open call for fire holds the panel back until the
  // mode is 'none' again.
  for (const unit of s.units) if (unit.formationId === old.id) unit.alive = false;
  s.inputMode = { kind: 'fire', points: [] };
  followRegiments(page);
  expect([s.activeEra, s.inputMode.kind]).toEqual(['1970', 'fire']);
  s.inputMode = { kind: 'none' };
  followRegiments(page);
  expect(s.activeEra).toBe('2030');
});
