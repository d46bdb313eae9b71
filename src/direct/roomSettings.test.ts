/*
 * Checks that missing settings are filled in while chosen values are kept, and that faulty ones
 * are refused with the message for their kind.
 */
import { expect, test } from 'vitest';
import { DEFAULTS, MAPS, matchKey, normalizeSettings, ROOM_FACTIONS } from './roomSettings';

test('missing settings are completed, and the old name of the wildest opponent is understood', () => {
  expect(normalizeSettings({})).toEqual(DEFAULTS);
  // 0 and -1 are choices like others and must not give way to the defaults.
  const chosen = { artillery: 18, scouts: 0, modernWaves: -1, mapId: 'neon', count: 5, ownEra: '2030' };
  expect(normalizeSettings({ ...chosen, persona: '疯子' })).toEqual({
    ...DEFAULTS,
    ...chosen,
    persona: '疯了',
  });
  expect(ROOM_FACTIONS.map(({ id }) => id)).toEqual([
    'china',
    'soviet',
    'usa',
    'india',
    'europe',
    'middle_east',
  ]);
  expect(MAPS.map(({ id }) => id)).toContain(DEFAULTS.mapId);
  expect(matchKey({ id: 'ab12', seed: 42 })).toBe('ab12:42');
});

// `JSON.parse` makes `__proto__` a key of its own, which a literal would not. Plain objects
// inherit `constructor`, yet it must not pass as a persona. Where both `scouts` and `strategy` are
// wrong, the force choices are reported first.
test.each<[string, unknown]>([
  ['Invalid room settings', null],
  ['Invalid room settings', [DEFAULTS]],
  ['Invalid room settings', { ...DEFAULTS, seed: 1 }],
  ['Invalid room settings', JSON.parse('{"__proto__": {"count": 1}}')],
  ['Invalid force choices', { artillery: '6' }],
  ['Invalid force choices', { scouts: 0.5, strategy: 'flee' }],
  ['Invalid force choices', { rocket: undefined }],
  ['Invalid map or AI identity', { mapId: 'random' }],
  ['Invalid map or AI identity', { persona: 'constructor' }],
  ['Era-range controls are not implemented', { eras: 'all' }],
  ['Invalid era selection', { enemyEra: 2030 }],
  ['Invalid initial deployment', { count: 2.5 }],
  ['Invalid initial deployment', { enemyFaction: 'random' }],
  ['Invalid initial strategy', { strategy: 'flee' }],
])('refuses with "%s": %o', (fault, settings) => {
  // The text need only be a part of the message.
  expect(() => normalizeSettings(settings)).toThrow(fault);
});
