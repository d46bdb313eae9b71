/*
 * Checks when leaveFallen gives up an era, with one living unit, placed in a 2030 formation, and
 * all others dead.
 */
import { expect, test } from 'vitest';
import { ensureEra } from '../../battle/opening/formationGroups';
import { openedBattle } from '../../battle/testing/openedBattle';
import { hasRegiment, leaveFallen } from './commandedEra';

test('the panel turns to the army of 2030 once that of 1970 has fallen for good', () => {
  const s = openedBattle();
  ensureEra(s, '2030');
  const [alive, ...others] = s.units;
  for (const unit of others) unit.alive = false;
  alive.formationId = s.formations.find(({ era }) => era === '2030')?.id ?? null;
  s.selectedFormation = s.formations[0].id;
  leaveFallen(s);
  expect([s.activeEra, s.selectedFormation, hasRegiment(s, '1970')]).toEqual(['1970', null, true]);
  // The losses stay the same; only this flag differs. Before it the call just ends the selection,
  // after it the era changes and the 1970 formations go.
  s.techUnlocked[0] = true;
  leaveFallen(s);
  expect([s.activeEra, hasRegiment(s, '1970')]).toEqual(['2030', false]);
});
