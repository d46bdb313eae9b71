/*
 * Checks the loadout rules together, feeding the output of one module into the next. Profiles pass
 * through `sanitize` before `regimentTactic` reads them, and the roster that `factionRoster`
 * spreads must come through `sanitize` unchanged. The paint patterns are sampled on a grid.
 */
import { expect, test } from 'vitest';
import { sanitize } from './cleanLoadout';
import { factionRoster } from './factionRoster';
import { patternIndex } from './paintPattern';
import { regimentTactic } from './regimentTactic';
import { defaults } from './tacticTables';
import { factionRoles, patterns } from './unitTables';

test('a conditional tactic falls back to the default unless the player has set the primary one alone', () => {
  const key = 'regiment:1:defend:primary';
  const alone = sanitize({ tactics: { [key]: { id: 'screen' } } });
  const withDefault = sanitize({ tactics: { [key]: { id: 'screen', useDefaultCondition: true } } });
  expect(regimentTactic(undefined, 1, 'defend', 'conditional')).toBe(defaults.defend.conditional);
  expect(regimentTactic(alone, 1, 'defend', 'primary')?.id).toBe('screen');
  // A primary tactic of his own without the flag switches the conditional one off, but for this
  // kind only: the rush below keeps its default.
  expect(regimentTactic(alone, 1, 'defend', 'conditional')).toBeNull();
  expect(regimentTactic(alone, 1, 'rush', 'conditional')).toBe(defaults.rush.conditional);
  expect(regimentTactic(withDefault, 1, 'defend', 'conditional')).toBe(defaults.defend.conditional);
});

test('a faction that is complete for one era fills the regiments of that era only', () => {
  // Every role goes to one faction; `dog` is overridden below to show that each slot looks up its
  // own role.
  const all = Object.fromEntries(Object.keys(factionRoles('2030')).map((role) => [role, 'india'] as const));
  const roster = factionRoster({ icon: null, choices: { '1970': {}, '2030': { ...all, dog: 'usa' } } });
  expect(Object.keys(roster)).toEqual(['1:2030', '2:2030', '3:2030', '4:2030', '5:2030']);
  expect(Object.keys(roster['5:2030'] ?? {})).toHaveLength(60);
  // Slots 0 and 9 are vehicles; slot 11 is the second place behind the ten vehicles, which holds a
  // dog.
  expect(roster['5:2030']).toMatchObject({ 0: 'india:heavy', 9: 'india:recon_vehicle', 11: 'usa:dog' });
  expect(sanitize({ roster }).roster).toEqual(roster);
});

test('every pattern uses all of its colours and no fourth one, on both sides of the origin', () => {
  for (const pattern of Object.keys(patterns)) {
    const seen = new Set<number>();
    // Starts below zero because a remainder taken from a negative cell number would give an index
    // below 0.
    for (let x = -60; x < 60; x += 1.5) {
      for (let y = -60; y < 60; y += 1.5) seen.add(patternIndex(pattern, x, y, 5));
    }
    // The name stands on both sides so that a failure tells which pattern broke.
    expect([pattern, [...seen].sort()]).toEqual([pattern, pattern === 'solid' ? [0] : [0, 1, 2]]);
  }
});
