/*
 * Checks how an actor's fields turn into a look: which role, design, paint and accessory come out,
 * how the key is put together, and when two calls hand back the very same record. The caches
 * behind it are emptied before each test.
 */
import { beforeEach, expect, test } from 'vitest';
import { appearance, forgetLooks } from './appearance';
import type { DrawnActor } from './modelTypes';

const PAINT = {
  colors: ['#4f7e8c', '#bfe8e2', '#2d4b55'],
  pattern: 'stripe',
  accessories: { tank: 'ears', ifv: 'none' },
};

// The caches belong to the module and outlive a test, so a look stored by one case could answer
// the next.
beforeEach(forgetLooks);

// Only the fields named in a row are compared. A 1970 tank is a type62 as plain boxes but a type59
// as a miniature, where its role turns to heavy; the painted one still wears the ears listed under
// tank.
test.each<[what: string, actor: DrawnActor, lowDetail: boolean, look: object]>([
  [
    'a light tank as plain boxes',
    { type: 'vehicle', role: 'tank', era: '1970', faction: 'china' },
    false,
    { key: 'china-1970-tank-default', role: 'tank', design: 'type62', helmet: 'dome' },
  ],
  [
    'a light tank as a miniature',
    { type: 'vehicle', role: 'tank', era: '1970', faction: 'china' },
    true,
    { key: 'china-1970-heavy-default', role: 'heavy', design: 'type59' },
  ],
  [
    'a carrier of 2030',
    { type: 'vehicle', role: 'ifv', era: '2030', faction: 'usa' },
    false,
    { role: 'heavy', design: 'abrams', tank: expect.objectContaining({ barrel: 20.8, gunHeight: 8.6 }) },
  ],
  [
    'a machine',
    { type: 'infantry', role: 'rifle', modernRole: 'dog', era: '2030', faction: 'india', paint: 'aurora' },
    true,
    { key: 'india-2030-dog-aurora', paint: PAINT.colors, personal: false },
  ],
  [
    'a painted tank',
    {
      type: 'vehicle',
      role: 'tank',
      era: '1970',
      faction: 'soviet',
      paint: 'personal',
      personalPaint: PAINT,
    },
    true,
    {
      key: 'soviet-1970-heavy-personal-#4f7e8c#bfe8e2#2d4b55-stripe-ears',
      accessory: 'ears',
      personal: true,
      pattern: 'stripe',
    },
  ],
  [
    'a painted tank in a film scene',
    { type: 'vehicle', role: 'heavy', faction: 'usa', personalPaint: PAINT, cinematic: true },
    true,
    {
      paint: ['#1e2529', '#333a3d', '#14191c'],
      accessory: 'none',
      key: expect.stringMatching(/-cinematic$/),
    },
  ],
])('%s has its own look', (_, actor, lowDetail, look) => {
  expect(appearance(actor, lowDetail)).toMatchObject(look);
});

test('words of other players that name no row of a table give the usual look', () => {
  // Each word is a property that plain objects inherit, so a bare lookup would find something
  // where the table has no row.
  for (const word of ['constructor', 'toString', '__proto__']) {
    const stranger = {
      type: 'vehicle',
      faction: word,
      era: word,
      role: word,
      paint: word,
    } as unknown as DrawnActor;
    const painted = { ...stranger, personalPaint: PAINT };
    expect(appearance(stranger)).toMatchObject({
      faction: 'china',
      design: 'type59',
      paint: ['#555d49', '#6b705b', '#393e34'],
    });
    expect(appearance(painted).accessory).toBe('none');
  }
});

test('actors that look alike share one record until one is painted anew', () => {
  const first: DrawnActor = { type: 'vehicle', role: 'tank', era: '2030', faction: 'europe' };
  const second = { ...first };
  const look = appearance(first, true);
  expect(appearance(second, true)).toBe(look);
  expect(appearance(first, true)).toBe(look);

  // The actor is changed in place: the new paint must be noticed though the object is the same,
  // and taking it off leads back to the stored record by its key.
  first.personalPaint = PAINT;
  expect(appearance(first, true)).toMatchObject({ personal: true, accessory: 'ears' });
  first.personalPaint = null;
  expect(appearance(first, true)).toBe(look);
});
