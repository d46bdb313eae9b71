/*
 * Follows an owner's loadout from storage to a newly created actor: sanitize builds the profile,
 * storeProfile files it under the owner, and birth finds it again and applies unit and paint. The
 * last test covers the regiment number that selects the roster.
 */
import { expect, test } from 'vitest';
import type { Actor, Formation } from '../../records/battleTypes';
import { birth, profileFor, rosterNumber, storeProfile } from './actorPersonalisation';
import { sanitize } from './cleanLoadout';

const formation = (fields: Partial<Formation>) => ({ era: '1970', ...fields }) as Formation;
const paint = { colors: ['#000000', '#111111', '#222222'], pattern: 'solid' };

test('a new actor takes the unit and the paint of its owner', () => {
  const s = { formations: [formation({ id: 'f', number: 2, era: '2030' })], personalProfiles: {} };
  const dog: Partial<Actor> = {
    team: 0,
    era: '2030',
    formationId: 'f',
    personalIndex: 12,
    role: 'rifle',
  };
  // Without a stored profile the very same object comes back, not a copy.
  expect(birth(s, dog)).toBe(dog);

  const profile = sanitize({ paint, roster: { '2:2030': { 12: 'usa:dog' } } });
  storeProfile(s, '$local', profile);
  const born = birth(s, dog);
  expect(born).toEqual({
    ...dog,
    faction: 'usa',
    role: 'antitank',
    modernSlot: 1,
    personalPaint: profile.paint,
  });
  // The paint is shared with the profile by reference, so changing it on one actor would change it
  // for all of them.
  expect(born.personalPaint).toBe(profile.paint);
  // Index 13 has no roster entry, so the role stays as it was, but the paint still applies. An
  // actor of team 1 looks under "$enemy", finds nothing and gets neither.
  expect(birth(s, { ...dog, personalIndex: 13 })).toEqual({
    ...dog,
    personalIndex: 13,
    personalPaint: profile.paint,
  });
  expect(birth(s, { ...dog, team: 1 })).toEqual({ ...dog, team: 1 });
});

// Both names exist on every plain object by inheritance, and a plain assignment to "__proto__"
// would replace the prototype instead of adding an entry. The entry must also survive a structured
// clone of the state.
test.each(['__proto__', 'constructor'])('a player called %s has a loadout of his own', (owner) => {
  const s = { personalProfiles: {} };
  expect(profileFor(s, owner)).toBeUndefined();
  const profile = sanitize({ hosted: true });
  storeProfile(s, owner, profile);
  expect(profileFor(s, owner)).toBe(profile);
  expect(profileFor(structuredClone(s), owner)).toEqual(profile);
  expect(Object.getPrototypeOf(s.personalProfiles)).toBe(Object.prototype);
});

// "own" comes after the main formation, so a match by id has to win over a main one already seen.
// An incoming formation is skipped, which leaves the main one, 4. No formation belongs to "ann"
// and team 1 has no list here, so both fall back to the group: 7 % 5 + 1 = 3.
test('an actor belongs to the roster of its formation, else of the main one, else of its group', () => {
  const s = {
    formations: [
      formation({ id: 'main', number: 4, main: true }),
      formation({ id: 'own', number: 2 }),
      formation({ id: 'arriving', number: 3, incoming: true }),
    ],
  };
  const actor = { team: 0, era: '1970', baseGroup: 7 } as const;
  expect(rosterNumber(s, { ...actor, formationId: 'own' })).toBe(2);
  expect(rosterNumber(s, { ...actor, formationId: 'arriving' })).toBe(4);
  expect(rosterNumber(s, { ...actor, formationId: 'own', networkOwner: 'ann' })).toBe(3);
  expect(rosterNumber(s, { ...actor, team: 1 })).toBe(3);
});
