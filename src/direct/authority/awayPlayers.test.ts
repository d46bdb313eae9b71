/*
 * Checks that officers lead a player's formations while he is away and that he has all of them
 * back when he returns. He is away in one of two ways: his line is gone and the battle counts him
 * as away, or he is in the room and his page sends the hosted flag with an order. Both lists of
 * formations are searched, so the same checks serve players a and c.
 */
import { expect, test } from 'vitest';
import { distance } from '../../rules/distances';
import { openedRoom, type SeatedBattle } from './testing/seatedBattle';

/** A player between devices keeps his line while he is in the room: his page tells it. */
function keepBattle(battle: SeatedBattle, player: string, hosted: boolean): void {
  const { s } = battle;
  const all = [...s.formations, ...(s.networkEnemyFormations ?? [])];
  const own = all.find((f) => f.networkOwner === player && f.goal);
  const order = { ids: [own?.id ?? ''], x: 2000, y: 1000, heading: 0, command: 'defend', shape: '强盾' };
  const personal = { tactics: {}, roster: {}, hosted };
  battle.command(player, { type: 'battle.order', ...order, configureOnly: true, personal });
}

test.each([
  ['a', 'without a line'],
  ['c', 'without a line'],
  ['a', 'in the room'],
  ['c', 'in the room'],
])('officers lead the army of %s while he is %s, and then he commands all of it', (player, place) => {
  const battle = openedRoom({ settings: { count: 2 } });
  const inRoom = place === 'in the room';
  const { s, session } = battle;
  // A pair for each formation that is not merged: whether it is his, and whether an officer leads
  // it.
  const led = () => {
    const formations = [...s.formations, ...(s.networkEnemyFormations ?? [])].filter((f) => !f.merged);
    return formations.map((f) => [f.networkOwner === player, Boolean(f.officerId)]);
  };
  if (inRoom) {
    keepBattle(battle, player, true);
  } else {
    battle.leave(player);
    session.advance(3);
    // A lost line alone changes nothing, even after three seconds; officers come once he is
    // counted as away.
    expect(led().filter(([, byOfficer]) => byOfficer)).toEqual([]);
    battle.away.add(player);
  }
  session.advance(3);
  // Fails in both directions: for a formation of his without an officer, and for somebody else's
  // with one.
  expect(led().every(([isHis, byOfficer]) => isHis === byOfficer)).toBe(true);

  battle.away.clear();
  battle.mail(player);
  if (inRoom) keepBattle(battle, player, false);
  else battle.join(player);
  const view = battle.mail(player).find(({ type }) => type === 'battle.snapshot');
  if (view?.type !== 'battle.snapshot') throw new Error('He sees nothing');
  const { formations = [] } = view.state;
  const soldiers = (view.state.units ?? []).filter((u) => u.owner === player && u.formationId);
  // What he is shown has to agree with itself: the listed formations are exactly those that his
  // soldiers belong to.
  expect(new Set(formations.map(({ id }) => id))).toEqual(new Set(soldiers.map((u) => u.formationId)));
  expect(formations.map(({ number }) => number)).toEqual([1, 2]);
  const own = [...s.units, ...s.enemies].filter((a) => a.networkOwner === player);
  // Units without a station are left out. The others must be within 100 of theirs, so his return
  // has set nobody marching far.
  const ways = own.flatMap((a) => (a.formationStation ? distance(a, a.formationStation) : []));
  expect(Math.max(...ways)).toBeLessThan(100);
  const manner = { heading: 0, command: 'rush', shape: '强盾', era: '1970' };
  const ids = formations.map(({ id }) => id);
  battle.command(player, { type: 'battle.order', ids, x: 2000, y: 1000, ...manner });
  session.advance(3);
  // An order to all his formations must not bring the officers back.
  expect(led().filter(([, byOfficer]) => byOfficer)).toEqual([]);
});
