/*
 * Asks for the members of each formation first without a roll and then during one, and expects
 * equal answers.
 */
import { expect, test } from 'vitest';
import { create } from './createBattle';
import { formationMembers } from './forces';
import { callTheRoll } from './rollCall';

test('a roll names the same members as everybody who is asked, and ends with its review', () => {
  const s = create();
  const [first, second] = s.formations;
  // With all of them still joining, this formation has nobody settled for the roll to name.
  for (const u of s.units) if (u.formationId === second.id) u.reinforcementJoining = true;
  const members = formationMembers(s, first);
  members[0].alive = false;
  members[1].reinforcementJoining = true;
  const asked = s.formations.map((f) => formationMembers(s, f));
  const review = () => {
    expect(s.formations.map((f) => formationMembers(s, f))).toEqual(asked);
    throw new Error('A review that fails');
  };
  expect(() => callTheRoll(s.units, review)).toThrow('fails');

  // A roll left over from the failed review would still name him. Three are gone by now: two
  // fallen, one joining.
  members[2].alive = false;
  expect(formationMembers(s, first)).toHaveLength(members.length - 3);
});
