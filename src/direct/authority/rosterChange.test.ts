/*
 * Changes the roster of a running battle and checks who owns which units, formations and orders
 * afterwards, and what each player is sent. The tests start from players a and b on side 0 and c
 * and d on side 1, one second into the battle and with their mail read. battle.roster stays the
 * first roster throughout, so handing it in again brings everybody back and takes newcomers out.
 */
import { beforeEach, expect, test } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { opponentApi } from '../../battle/serviceTables';
import type { Actor, Formation } from '../../records/battleTypes';
import { distance } from '../../rules/distances';
import { openedRoom, type SeatedBattle } from './testing/seatedBattle';

let battle: SeatedBattle;

beforeEach(() => {
  battle = openedRoom({ settings: { count: 2 } });
  battle.session.advance(1);
  // Reading the mail empties it, so the tests see only what their own roster change sends.
  for (const player of 'abcd') battle.mail(player);
});

function unitsOf(player: string): Actor[] {
  return [...battle.s.units, ...battle.s.enemies].filter((a) => a.networkOwner === player);
}

function formationsOf(player: string): Formation[] {
  const all = [...battle.s.formations, ...(battle.s.networkEnemyFormations ?? [])];
  // Formations still on their way in are left out: they are no regiments that a player has been
  // ordering about.
  return all.filter((f) => f.networkOwner === player && !f.incoming);
}

/**
 * Each letter of gone is one player, and an empty string takes nobody out. The roster is built
 * from the first one, so whoever came with an earlier call must be named again or he leaves.
 */
function changeSeats(gone: string, ...newcomers: object[]): void {
  const staying = battle.roster.filter(({ player }) => !gone.includes(player));
  battle.session.onRoster([...staying, ...newcomers]);
}

function order(player: string, ids: string[], x: number, y: number, more: object = {}): void {
  const manner = { heading: 0, command: 'defend', shape: '强盾', era: '1970' };
  battle.command(player, { type: 'battle.order', ids, x, y, ...manner, ...more });
}

test('whoever comes late gets his share of the forces, and commands it', () => {
  const newcomer = { player: 'e', team: 1, faction: 'india', name: 'E' };
  const before = unitsOf('c').length + unitsOf('d').length;
  battle.session.onRoster([...battle.roster, newcomer]);
  battle.join('e');
  const shares = ['c', 'd', 'e'].map((player) => unitsOf(player).length);
  // The men are dealt out anew and none are made or lost: the three shares add up to what c and d
  // had.
  expect(shares[0] + shares[1] + shares[2]).toBe(before);
  expect(Math.max(...shares) - Math.min(...shares)).toBeLessThanOrEqual(6);
  const [view] = battle.mail('e');
  if (view.type !== 'battle.snapshot') throw new Error('The newcomer sees nothing');
  const { formations = [], reconSupport, networkRoster } = view.state;
  expect(formations.map(({ number }) => number)).toEqual([1, 2]);
  // shareRecon rounds the capacity up, so a pool of one to three places gives each of three
  // players 1.
  expect(reconSupport).toMatchObject({ charges: 0, capacity: 1 });
  // A player sees his own side as team 0, although this one sits on team 1.
  expect(networkRoster?.at(-1)).toMatchObject({
    player: 'e',
    team: 0,
    joinedLate: true,
    displayFaction: 'india',
  });
  const ids = formations.map(({ id }) => id);
  const manner = { heading: 0, command: 'rush', shape: '强盾', era: '1970' };
  battle.command('e', { type: 'battle.order', ids, x: 2000, y: 1000, ...manner });
  expect(battle.s.opponentPlayerName).toBe('C / D / E');
  // Player a is on the other side and gained nothing, yet he gets a whole view as well: everybody
  // who watches and keeps up does.
  expect(battle.mail('a')[0].type).toBe('battle.snapshot');
});

test('whoever is behind is not sent the whole battle at every change: his next frame brings what is his now', () => {
  battle.behind.add('c');
  battle.session.onRoster(battle.roster.filter(({ player }) => player !== 'd'));
  expect(battle.mail('c')).toEqual([]);
  battle.behind.clear();
  // No battle time passes here, but the frame still goes out. It is a frame and no snapshot
  // because changeRoster left his entry in views.sent alone.
  battle.session.advance(0);
  const [frame] = battle.mail('c');
  if (frame.type !== 'battle.frame') throw new Error('He got a whole view');
  const soldiers = frame.added.filter(({ actor }) => actor.owner === 'c' && actor.type === 'infantry');
  expect(soldiers.length).toBeGreaterThan(100);
  const named = new Set(soldiers.map(({ actor }) => actor.formationId));
  // Each formation on his display has men among those added, and no man names a formation that he
  // isn't shown.
  expect([...named].sort()).toEqual(frame.display.formations.map(({ id }) => id).sort());
});

test('the forces and the drawings of a player who has left for good go to nobody else by accident', () => {
  const arrow = { kind: 'target', color: 'red', x: 500, y: 500 };
  battle.command('b', { type: 'battle.ping-map', markerId: 'm1', ...arrow });
  battle.mail('a');
  battle.leave('b');
  battle.session.onRoster(battle.roster.filter(({ player }) => player !== 'b'));
  // The alert goes to a as a member of the same team. His mail was read just before, so this can't
  // be the drawing itself.
  expect(battle.mail('a')).toContainEqual({
    type: 'battle.alert',
    player: 'b',
    markerId: 'm1',
    remove: true,
  });
  expect(unitsOf('b')).toEqual([]);
  expect(new Set(battle.s.units.map((u) => u.networkOwner))).toEqual(new Set(['a']));
});

test('the computer takes a side that nobody is left on, and gives it back', () => {
  // Side 1 empties first and side 0 with the next call, so both ways of handing over to the
  // computer are taken, one through aiEnabled and one through delegated.
  battle.session.onRoster(battle.roster.filter(({ team }) => team === 0));
  battle.session.onRoster([]);
  expect(battle.s).toMatchObject({ aiEnabled: true, playerName: '电脑', opponentPlayerName: '电脑' });
  expect(battle.s.delegated).not.toBeNull();
  expect(battle.s.enemyGroups.length).toBeGreaterThan(0);
  for (let i = 0; i < 5; i++) battle.session.advance(1);

  battle.session.onRoster(battle.roster);
  expect(battle.s).toMatchObject({ aiEnabled: false, delegated: null });
  for (const { player, team } of battle.roster) {
    const formations = team === 1 ? battle.s.networkEnemyFormations : battle.s.formations;
    // Formations with a number and without an officer are the regiments that the player leads
    // himself: two each, as the count in the settings asks, and none steered by an officer.
    const own = formations?.filter((f) => f.networkOwner === player && f.number && !f.officerId);
    expect(own?.map(({ officerAI }) => officerAI)).toEqual([false, false]);
    expect(unitsOf(player).length).toBeGreaterThan(100);
  }
  battle.session.advance(1);
});

// The columns are the player who gains troops, a word for the title, his side, who is absent
// meanwhile, and who loses his seat. With 'ab' in the last column the side is empty and the
// computer leads it for ten seconds before e comes.
test.each([
  ['e', 'absent players', 0, 'ab', ''],
  ['e', 'absent players', 1, 'cd', ''],
  ['e', 'the computer', 0, '', 'ab'],
  ['e', 'the computer', 1, '', 'cd'],
  ['e', 'players on the march', 0, '', ''],
  ['a', 'an absent friend', 0, 'b', 'b'],
  ['c', 'an absent friend', 1, 'd', 'd'],
])('%s alone commands the troops that he gets from %s on side %i', (player, _from, team, away, gone) => {
  const newcomers = player === 'e' ? [{ player, team, faction: 'india' }] : [];
  for (const absent of away) {
    battle.leave(absent);
    battle.away.add(absent);
  }
  // Only for a newcomer are the seats cleared beforehand. In the rows with a friend, he stays
  // seated but absent for the ten seconds, and goes with the next change.
  if (newcomers.length > 0) changeSeats(gone);
  battle.session.advance(10);
  changeSeats(gone, ...newcomers);
  battle.join(player);
  const ways = unitsOf(player).flatMap((a) => (a.formationStation ? distance(a, a.formationStation) : []));
  // The newcomer's men stand close to their stations: they don't go on with a march that somebody
  // else ordered.
  if (newcomers.length > 0) expect(Math.max(...ways)).toBeLessThan(100);

  const ids = formationsOf(player).map(({ id }) => id);
  order(player, ids, 2000, 1000);
  const orders = () => formationsOf(player).map((f) => [f.id, f.goal, f.officerId, f.officerAI]);
  const given = orders();
  expect(given).toHaveLength(2);
  battle.session.advance(10);
  // Ten seconds later goals and officers are as he left them, so neither the computer nor a former
  // officer still commands these men.
  expect(orders()).toEqual(given);
  // Those absent who keep their seats must have all their formations under officers. For 'ab' and
  // '' that is a and b; for 'b' and 'b' nobody is left to look at.
  const absent = [...away.replace(gone, '')].flatMap(formationsOf);
  expect(absent.filter(({ officerId }) => !officerId)).toEqual([]);
});

test.each([
  [0, 'a', 'b'],
  [1, 'c', 'd'],
])(
  'the players of side %i keep their orders and officers when somebody comes and goes',
  (team, first, second) => {
    const [north, south] = formationsOf(first);
    const [left, right] = formationsOf(second);
    // Each of the four regiments gets a goal of its own, so an order that passed to the wrong
    // regiment would show.
    order(first, [north.id], 2000, 1900);
    order(first, [south.id], 2000, 300, { officerAction: 'assign' });
    order(second, [left.id], 2000, 600);
    order(second, [right.id], 2000, 1400);
    const regiments = () => [first, second].flatMap(formationsOf);
    const orders = () => regiments().map((f) => [f.networkOwner, f.number, f.orderTask, f.goal, f.officerId]);
    const goals = () => regiments().map((f) => [f.networkOwner, f.goal]);
    const given = orders();
    const known = goals();
    // The first round seats e, the second takes him out again, as changeSeats starts from the
    // first roster.
    for (const newcomers of [[{ player: 'e', team, faction: 'india' }], []]) {
      changeSeats('', ...newcomers);
      expect(orders()).toEqual(expect.arrayContaining(given));
      // Turned round on purpose: each goal found now must be among the known ones. Men who come
      // back from e may not bring a goal that these two players didn't give.
      expect(known).toEqual(expect.arrayContaining(goals()));
    }
  },
);

test('an order outlasts the last men who carry it out, if they go to another player', () => {
  const regiments = () => ['c', 'd'].flatMap(formationsOf);
  // At most 2, 1, 2 and 2 vehicles are kept, seven squads for three players, so the regiment with
  // one squad can lose its last men to e.
  const squads = regiments().flatMap((f, i) => {
    order(i < 2 ? 'c' : 'd', [f.id], 2000, 400 * (i + 1));
    const vehicles = battle.s.enemies.filter((a) => a.formationId === f.id && a.type === 'vehicle');
    return vehicles.slice(0, i === 1 ? 1 : 2).map(({ id }) => id);
  });
  // A man lives on only if he is one of these vehicles or escorts one.
  for (const a of battle.s.enemies) a.alive = squads.includes(a.escortId ?? a.id);
  const orders = () => regiments().map((f) => [f.networkOwner, f.number, f.goal]);
  const given = orders();
  changeSeats('', { player: 'e', team: 1, faction: 'india' });
  expect(orders()).toEqual(given);
});

test('what is no roster changes nothing, and neither does a new name', () => {
  const [first, ...others] = battle.roster;
  // In turn: no list, a seat without a player, a player twice, a faction not yet settled, and
  // seven times the same seat.
  for (const next of [null, [{}], [first, first], [{ ...first, faction: 'random' }], Array(7).fill(first)]) {
    expect(() => battle.session.onRoster(next)).toThrow('Invalid updated roster');
  }
  const turned = [{ ...first, team: 1 }, ...others];
  expect(() => battle.session.onRoster(turned)).toThrow('A running participant cannot change sides');
  // The same players sit there, so changeRoster returns before it writes any names or sends any
  // views.
  battle.session.onRoster([{ ...first, name: 'Somebody' }, ...others]);
  expect(battle.s.playerName).toBe('A / B');
  expect(battle.mail('a')).toEqual([]);
});

test('a wave that is on its way when the last player of its side leaves gets its orders from the computer', () => {
  const { s } = battle;
  const present = new Set(s.enemies);
  M.opponent.reinforce(s, opponentApi);
  // Only the actors that reinforce has just added, told apart by identity from those there before.
  const wave = s.enemies.filter((a) => !present.has(a));
  changeSeats('cd');
  battle.session.advance(5);
  // The men must have left the state of joining and be under command. If handToComputer kept
  // reinforcementJoining, they would wait for a player's formation that is gone.
  expect(wave.filter((a) => !a.commandActive || a.reinforcementJoining)).toEqual([]);
});

test('a formation that changes hands is called after its new player, with a number only if that name is taken', () => {
  M.opponent.reinforce(battle.s, opponentApi);
  battle.session.advance(1);
  const newcomer = { player: 'e', team: 1, faction: 'india' };
  const names = () =>
    battle.s.networkEnemyFormations?.filter((f) => f.networkOwner === 'e' && f.incoming).map(({ id }) => id);
  changeSeats('', newcomer);
  // With the first change e gets a part of both arriving formations, one branch from each, named
  // after the formation that it comes from.
  const [north, south] = [0, 1].map((wave) => `arrival_enemy_1970_1_owner_${wave}_join_e`);
  expect(names()).toEqual([north, south]);
  battle.session.advance(1);
  changeSeats('d', newcomer);
  // When d leaves, the rest of his wave goes to e too. The name for it is already taken by the
  // first branch, so it gets _1 at its end.
  expect(names()).toEqual(expect.arrayContaining([north, south, `${south}_1`]));
});
