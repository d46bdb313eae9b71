/*
 * Checks how level and settings are chosen: a known persona comes first, then the rolled
 * character, then the difficulty. Random draws are passed in as functions, so the results are
 * fixed.
 */
import { expect, test } from 'vitest';
import { create } from '../../battle/state/createBattle';
import { aiLevel, PERSONAS, personaProfile, rollProfile, settingsFor } from './personas';

test.each([
  ['小可爱', 1, 8.5],
  ['一根筋', 3, 5.5],
  ['疯子', 5, 2.5],
  ['疯了', 5, 2.5],
])('the persona %s thinks at level %i, every %f seconds', (persona, level, interval) => {
  const s = create();
  s.opponentPersona = persona;
  // Rolls 1 + floor(0.3 * 5) = 2 for every value, a level none of the personas here has, so the
  // persona must have won.
  s.aiProfile = rollProfile(() => 0.3);
  expect(aiLevel(s)).toBe(level);
  expect(settingsFor(s).interval).toBe(interval);
});

test('the older name of a persona is known and not offered', () => {
  expect(personaProfile('疯了')).toEqual(personaProfile('疯子'));
  expect(PERSONAS).not.toContain('疯了');
});

test('an opponent who is no persona follows his own character, or the difficulty without one', () => {
  const s = create();
  // Both names exist on Object.prototype; a plain property lookup would find them instead of
  // falling back to normal.
  s.opponentPersona = 'constructor';
  s.difficulty = 'toString';
  expect(aiLevel(s)).toBe(3);
  expect(settingsFor(s)).toEqual({ interval: 4, retreat: 0.3, perception: 600, spacing: 58, standoff: 125 });

  // The level is rounded to 4, while the interval uses the exact value: 10 - 1.5 * 4.4 = 3.4.
  s.aiProfile = { strategy: 1, attack: 2, defense: 3, operation: 4, decision: 4.4 };
  expect(aiLevel(s)).toBe(4);
  expect(settingsFor(s).interval).toBeCloseTo(3.4);
});

test('a rolled character draws its five values in the order in which they are shown', () => {
  const draws = [0, 0.2, 0.5, 0.79, 0.9999];
  const profile = rollProfile(() => draws.shift() ?? Number.NaN);
  expect(Object.entries(profile)).toEqual([
    ['strategy', 1],
    ['attack', 2],
    ['defense', 3],
    ['operation', 4],
    ['decision', 5],
  ]);
});
