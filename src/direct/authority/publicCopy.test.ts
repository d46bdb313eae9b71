/*
 * Checks that an earlier copy is handed back, as the very same object, exactly when a new one
 * would say the same.
 */
import { expect, test } from 'vitest';
import { clean, cleanAgain } from './publicCopy';

/**
 * Of these members only `path` is private, so changing it must not cost a new copy.
 */
const FORMATION = { id: 'f', goal: { x: 1, y: 2 }, path: [1], baseGroups: [0, 3] };

test.each<{ what: string; now: object; isSame: boolean }>([
  { what: 'nothing', now: {}, isSame: true },
  { what: 'something private', now: { path: [], queued: 1 }, isSame: true },
  { what: 'a point', now: { goal: { x: 1, y: 3 } }, isSame: false },
  { what: 'a list that grows', now: { baseGroups: [0, 3, 4] }, isSame: false },
  { what: 'a list that ends sooner', now: { baseGroups: [0] }, isSame: false },
  { what: 'a new member', now: { lane: 2 }, isSame: false },
  { what: 'a member that is gone', now: { goal: undefined }, isSame: false },
  { what: 'a point that is gone', now: { goal: null }, isSame: false },
])('a copy is taken again only while it says the same, after a change of $what', ({ now, isSame }) => {
  const earlier = clean([FORMATION]);
  const changed = [{ ...FORMATION, ...now }];
  const copy = cleanAgain(changed, earlier);
  // Strict equality also tells an absent member from one that is undefined, as `clean` leaves the
  // latter out.
  expect(copy).toStrictEqual(clean(changed));
  expect(copy === earlier).toBe(isSame);
});
