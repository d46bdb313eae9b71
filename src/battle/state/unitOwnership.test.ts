/*
 * Checks how new units are shared out among the players of a team. Each test builds its own small
 * match with a roster and empty cursors, because `nextOwner` advances those cursors and
 * `birthIdentity` may call it.
 */
import { expect, test } from 'vitest';
import type { BattleState, RosterMember } from '../../records/battleTypes';
import { emptyMatch, field } from '../testing/smallMatch';
import { birthIdentity, nextOwner } from './unitOwnership';

const ROSTER: RosterMember[] = [
  { player: 'a', team: 0, faction: 'china' },
  { player: 'x', team: 1, faction: 'usa' },
  { player: 'b', team: 0, faction: 'india' },
  { player: 'c', team: 0, faction: 'soviet' },
];

function sharedBattle(roster = ROSTER): BattleState {
  const s = emptyMatch();
  s.networkRoster = roster;
  s.networkFactionState = { cursors: {} };
  return s;
}

test('players get units of each kind in turn', () => {
  const s = sharedBattle();
  // Team 0 has three players, so cursors 0, 1, 2 and 3 modulo 3 give a, b, c and a again.
  expect([1, 2, 3, 4].map(() => nextOwner(s, 0, 'vehicle'))).toEqual(['a', 'b', 'c', 'a']);
  // Cursors are kept by team and kind, so the first rocket starts from the front again.
  expect(nextOwner(s, 0, 'rocket')).toBe('a');
  expect(nextOwner(s, 1, 'vehicle')).toBe('x');
  expect(nextOwner(emptyMatch(), 0, 'vehicle')).toBeNull();
});

test('an escort belongs to the player of its vehicle, and a stranger to the next in turn', () => {
  const s = sharedBattle();
  const vehicle = field(s, 0, { type: 'vehicle', networkOwner: 'b' });
  expect(vehicle.faction).toBe('india');
  const escort = { type: 'infantry', team: 0, escortId: vehicle.id } as const;
  expect(birthIdentity(s, escort)).toEqual({ ...escort, networkOwner: 'b', faction: 'india' });
  // His owner sits in the other team, so no seat is found and the untouched scout cursor picks the
  // first player.
  const stranger = { type: 'scout', team: 0, networkOwner: 'x' } as const;
  expect(birthIdentity(s, stranger)).toEqual({ ...stranger, networkOwner: 'a', faction: 'china' });
});

test('units of a team without players fight for its own faction', () => {
  const s = sharedBattle(ROSTER.filter(({ team }) => team === 0));
  s.enemyFaction = 'europe';
  expect(birthIdentity(s, { type: 'vehicle', team: 1 })).toEqual({
    type: 'vehicle',
    team: 1,
    faction: 'europe',
  });
  // The enemy's faction only fills a gap: one that the unit brings along stays.
  expect(birthIdentity(s, { type: 'vehicle', team: 1, faction: 'usa' }).faction).toBe('usa');
});
