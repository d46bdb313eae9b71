/*
 * Checks when giving up ends a battle as a defeat, and when it changes nothing.
 */
import { expect, test } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { openedRoom, seatedBattle } from './testing/seatedBattle';

test('the side of whoever has left for good gives up without a vote, but not what it has won already', () => {
  const [deserted, won] = [openedRoom(), openedRoom()];
  // The base falls before anybody gives up. A closing scene that still runs is played out first,
  // so the victory stands.
  M.damageBase(won.s, 'base_1', 1e6);
  for (const { session } of [deserted, won]) session.giveUp('a');
  expect(deserted.session.getResult()).toMatchObject({ outcome: 'defeat', reason: 'surrender' });
  expect(won.session.getResult()).toMatchObject({ outcome: 'victory', reason: 'barracks_destroyed' });
});

test('nothing is decided while players still choose their first goals', () => {
  const { session, clock, join } = seatedBattle();
  join('a');
  session.giveUp('a');
  expect(session.getResult()).toBeNull();
  clock.now += 5000;
  // `giveUp` asks for itself whether the opening is over, so no step is needed in between.
  session.giveUp('a');
  expect(session.getResult()).toMatchObject({ outcome: 'defeat' });
});
