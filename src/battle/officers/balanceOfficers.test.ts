/*
 * Plays assignment, balance, delegation and recall on opened battles and compares who leads how
 * many fighting vehicles afterwards. The `commands` tally is the common yardstick, and
 * `strandedSoldiers` checks that escorts went along with their vehicles. The expected numbers
 * follow from sharing by thirds between player, commander and officers, which the first test
 * checks on its own without a battle.
 */
import { expect, test } from 'vitest';
import type { BattleState, Formation } from '../../records/battleTypes';
import { isReconnaissance } from '../../rules/combat/reconnaissance';
import { distance } from '../../rules/distances';
import { formation, membersOf, openedBattle } from '../testing/openedBattle';
import { assignOfficer, recallOfficers } from './assignOfficer';
import { balanceOfficers } from './balanceOfficers';
import { delegate, distributeHosted, endDelegation } from './delegation';
import { shareForces } from './forceShares';
import { applyPersonal } from './personalProfiles';

// The arguments are the number of anchors, whether the player and the commander take part, and
// five officers. Ten anchors without a commander leave 4 to the player and 6 to the officers, so
// the first of them gets 2. Officers who would get nothing don't appear in the list, as with 3
// anchors.
test.each([
  ['the player is away', 3, false, true, { player: 0, commander: 1, officers: [1, 1] }],
  ['there is no commander', 10, true, false, { player: 4, commander: 0, officers: [2, 1, 1, 1, 1] }],
  ['everybody takes part', 9, true, true, { player: 3, commander: 3, officers: [1, 1, 1] }],
])('armour is shared out in thirds when %s', (_, anchors, player, commander, shares) => {
  expect(shareForces(anchors, player, commander, 5)).toEqual(shares);
});

/** Who leads how much fighting armour: officers by number, the player's own formations as "player". */
function commands(s: BattleState): Record<string, number> {
  const shares: Record<string, number> = {};
  for (const f of s.formations) {
    const tanks = membersOf(s, f).filter((u) => u.type === 'vehicle' && !isReconnaissance(u)).length;
    // Formations without fighting vehicles get no key, so a toEqual on the result also proves that
    // nobody else holds armour.
    if (tanks > 0) shares[f.officerId ? `officer ${f.officerId}` : `player ${f.number}`] = tanks;
  }
  return shares;
}

function strandedSoldiers(s: BattleState): number {
  const formationOf = new Map(s.units.map((u) => [u.id, u.formationId]));
  // A soldier in a formation also counts when the vehicle he escorts is no longer in s.units,
  // because the lookup then gives undefined.
  return s.units.filter((u) => u.escortId && formationOf.get(u.escortId) !== u.formationId).length;
}

test('the first officer gets all that a player has, and with the rest come a commander and the others', () => {
  const s = openedBattle(1);
  // Officers 2 and 3 are both at level 4, and the tie goes to the lower number.
  applyPersonal(s, 0, null, { officers: [{ level: 2 }, { level: 4 }, { level: 4 }] });
  expect(assignOfficer(s, 'main_1')).toBe(true);
  expect(commands(s)).toEqual({ 'officer 2': 45 });
  expect(formation(s, 'main_1')).toMatchObject({ number: null, main: false });
  expect(assignOfficer(s, 'main_1')).toBe(false);

  const two = openedBattle(2);
  // The player still has main_1, so this is a plain assignment of one formation: its 23 vehicles
  // change hands and the other 22 stay.
  expect(assignOfficer(two, 'wing_2')).toBe(true);
  expect(commands(two)).toEqual({ 'player 1': 22, 'officer 1': 23 });
  // Now the last formation of the player goes, which makes it a handover: of 45 vehicles the
  // commander gets 15, and the five officers share 30.
  expect(assignOfficer(two, 'main_1')).toBe(true);
  expect(commands(two)).toEqual({
    'officer 1': 6,
    'officer 2': 6,
    'officer 3': 6,
    'officer 4': 6,
    'officer 5': 6,
    'officer 6': 15,
  });
  expect(strandedSoldiers(two)).toBe(0);
  expect(two.formations.filter((f) => !f.officerId && membersOf(two, f).length > 0)).toEqual([]);
});

test('a balance leaves the player a third and keeps squads together', () => {
  const s = openedBattle(3);
  expect(balanceOfficers(s, undefined, { era: '1970' })).toBe(true);
  expect(commands(s)).toMatchObject({ 'player 1': 15, 'officer 1': 6, 'officer 5': 6 });
  expect(strandedSoldiers(s)).toBe(0);
  expect(s.formations.filter((f) => f.number)).toHaveLength(1);
  // The phase still allows a balance, so false here means that there was nothing to muster for the
  // other era.
  expect(balanceOfficers(s, undefined, { era: '2030' })).toBe(false);
});

test('the officers take over while their player is away, and all but the commander step back for him', () => {
  const s = openedBattle(2);
  applyPersonal(s, 0, null, { hosted: true });
  distributeHosted(s);
  expect(commands(s)).toMatchObject({ 'officer 1': 6, 'officer 6': 15 });
  // Applying a profile without `hosted` is enough to make officers 1 to 5 step back; no further
  // call is needed.
  applyPersonal(s, 0, null, {});
  const numbers = s.formations.filter((f) => membersOf(s, f).length > 0).map((f) => f.officerId ?? f.number);
  // Five of these are the player's formation numbers, and the 6 is the commander's officerId.
  expect(numbers.sort()).toEqual([1, 2, 3, 4, 5, 6]);
  expect(s.formations.filter((f) => f.officerId === 6)).toHaveLength(1);
  // Only the commander still leads, and recallOfficers passes over numbers above 5.
  expect(recallOfficers(s)).toBe(false);
});

test('a player who is back finds his regiments counted, where they were, and his for good', () => {
  const s = openedBattle(2);
  delegate(s);
  // His loadout has changed while he was away.
  applyPersonal(s, 0, null, { hosted: true });
  endDelegation(s);
  // The profile still says hosted, yet this call must not hand the returned regiments out again.
  distributeHosted(s);
  expect(commands(s)).toMatchObject({ 'player 1': 6, 'player 5': 6, 'officer 6': 15 });
  expect(s.count).toBe(5);
  const own = s.formations.filter((f) => !f.officerId).flatMap((f) => membersOf(s, f));
  // A unit without a station counts as infinitely far away, so it fails the check below instead of
  // dropping out of it.
  const ways = own.map((u) => (u.formationStation ? distance(u, u.formationStation) : Infinity));
  expect(Math.max(...ways)).toBeLessThan(100);
});

test('the last vehicle of a player who is back is no longer with his commander', () => {
  const s = openedBattle(1);
  const last = s.units.find((u) => u.type === 'vehicle' && !isReconnaissance(u));
  s.units = s.units.filter((u) => u === last || u.escortId === last?.id);
  delegate(s);
  // A single vehicle goes to the commander, who has to give it up afterwards, although he normally
  // stays.
  expect(commands(s)).toEqual({ 'officer 6': 1 });
  endDelegation(s);
  expect(commands(s)).toEqual({ 'player 1': 1 });
});

test("nobody takes a right side's forces because the left side is run by officers", () => {
  const s = openedBattle(2);
  // The view inherits all of s and overrides only commandTeam, so the `delegated` record set on s
  // below is visible through it as well.
  const view = Object.create(s, { commandTeam: { value: 1 } }) as BattleState;
  s.delegated = { persona: '', nextOrder: 0, level: 6 };
  distributeHosted(view);
  expect(s.formations.some((f: Formation) => f.officerId)).toBe(false);
});
