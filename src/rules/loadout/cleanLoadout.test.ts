/*
 * Feeds malformed and borderline input to the functions that clean a loadout from outside. Two
 * outcomes recur: lists and records lose their bad entries and keep the good ones, while a paint
 * or an icon is refused as a whole and becomes null. Officers differ again, as bad values there
 * are replaced by valid ones.
 */
import { expect, test } from 'vitest';
import { HEIGHT, WIDTH } from '../battlefield/battlefieldLayout';
import {
  cleanFaction,
  cleanIcon,
  cleanOfficers,
  cleanPaint,
  cleanSignals,
  completeFaction,
  sanitize,
} from './cleanLoadout';

/**
 * Upper-case digits and a single accessory leave something to normalise: the letters go to lower
 * case and the other vehicles are filled in.
 */
const paint = { colors: ['#AABBCC', '#000000', '#123456'], pattern: 'camo', accessories: { heavy: 'ears' } };

test.each([undefined, null, 'text', 7, []])('a loadout made of %j is empty', (value) => {
  expect(sanitize(value)).toEqual({ tactics: {}, roster: {}, paint: null });
});

// "toString" and "constructor" are names that every plain object inherits, so a careless lookup in
// a table of conditions or patterns would accept them.
test('a loadout keeps what is valid and drops the rest', () => {
  const loadout = sanitize({
    tactics: {
      'regiment:1:defend:primary': { id: 'rear' },
      'regiment:2:rush:primary': { id: 'rear', shape: 'x'.repeat(20), condition: 'toString', extra: 1 },
      'regiment:roamer:rush:primary': { id: 'counter', useDefaultCondition: true },
      'regiment:3:rush:conditional': { id: 'pincer', condition: 'wounded', useDefaultCondition: true },
      'regiment:6:rush:primary': { id: 'rear' },
    },
    roster: {
      '2:2030': { 3: 'usa:dog', 12: 'usa:dog', 60: 'usa:dog' },
      '2:1970': { 12: 'usa:dog' },
      '6:1970': { 0: 'usa:tank' },
      'roamer:1970': { 0: 'usa:tank' },
    },
    paint: { ...paint, pattern: 'constructor' },
    factionIcon: 'data:image/svg+xml;base64,AAAA',
    officers: {},
    hosted: 1,
    signals: [],
  });
  // The shape is cut to 12 characters and an unknown condition becomes "contact".
  // useDefaultCondition stays on a primary tactic but goes from a conditional one. "roamer" is a
  // valid regiment for tactics, not for the roster. The unit fits 2030 at index 12 but not at 3 or
  // 60, nor in 1970, and a roster left without entries disappears with its key.
  expect(loadout).toEqual({
    tactics: {
      'regiment:2:rush:primary': { id: 'rear', shape: 'x'.repeat(12), condition: 'contact' },
      'regiment:roamer:rush:primary': {
        id: 'counter',
        shape: '',
        condition: 'contact',
        useDefaultCondition: true,
      },
      'regiment:3:rush:conditional': { id: 'pincer', shape: '', condition: 'wounded' },
    },
    roster: { '2:2030': { 12: 'usa:dog' } },
    paint: null,
    signals: [],
  });
});

test('a paint is stored in lower case, with an accessory for every vehicle', () => {
  expect(cleanPaint(paint)).toEqual({
    colors: ['#aabbcc', '#000000', '#123456'],
    pattern: 'camo',
    accessories: {
      heavy: 'ears',
      tank: 'none',
      ifv: 'none',
      antitank_vehicle: 'none',
      recon_vehicle: 'none',
    },
  });
  // One colour too many, or one digit that isn't hexadecimal, refuses the whole paint; nothing is
  // cut or repaired.
  expect(cleanPaint({ ...paint, colors: [...paint.colors, '#ffffff'] })).toBeNull();
  expect(cleanPaint({ ...paint, colors: ['#00000g', '#000000', '#000000'] })).toBeNull();
});

const PNG = 'iVBORw0KGgoAAAANSUhEUgAAADAAAAAw';

// The prefix may be in capitals, but gif is no accepted type even with the same data behind it. A
// quote after the data would end an HTML attribute, so the match has to cover the whole text. 4096
// characters more make it too long.
test.each([
  [`data:image/png;base64,${PNG}`, true],
  [`DATA:IMAGE/PNG;BASE64,${PNG}AA==`, true],
  [`data:image/gif;base64,${PNG}`, false],
  [`data:image/png;base64,${PNG}" onload="x`, false],
  [`data:image/png;base64,${PNG}${'A'.repeat(4096)}`, false],
  ['data:image/png;base64,AAAA', true],
])('the icon %.60s is accepted: %s', (icon, accepted) => {
  // An accepted icon comes back exactly as it was given, capitals included.
  expect(cleanIcon(icon)).toBe(accepted ? icon : null);
});

// Each row holds the same format twice, with a usual size and a vast one. The first has to pass,
// so that the refusal of the second can be put down to its size. All of them carry the png label,
// so the size must be found by the data and not by the declared type.
test.each([
  ['PNG', PNG, 'iVBORw0KGgoAAAANSUhEUgAAPoAAAD6A'],
  ['JPEG', '/9j/4AAEAAD/wAARCAAwADAD', '/9j/4AAEAAD/wAARCD6AADAD'],
  // Whoever takes it for a marker reads the size of the second one somewhere else.
  ['JPEG with a fill byte', '/9j//8AAEQgAMAAw', `/9j//wH/wAARCD6APo${'A'.repeat(668)}D/wAARCAAwADA=`],
  ['WebP', 'UklGRhYAAABXRUJQVlA4IAoAAAAwAQCdASowADAA', 'UklGRhYAAABXRUJQVlA4IAoAAAAwAQCdASr/P/8/'],
  ['lossless WebP', 'UklGRgAAAABXRUJQVlA4TAAAAAAvL8ALAA==', 'UklGRgAAAABXRUJQVlA4TAAAAAAvf/6fDw=='],
  ['extended WebP', 'UklGRgAAAABXRUJQVlA4WAAAAAAAAAAALwAALwAA', 'UklGRgAAAABXRUJQVlA4WAAAAAAAAAAALwAAfz4A'],
  ['GIF', 'R0lG', `R0lGODlh/////4AAAAAAAAAAACwAAAAA${'A'.repeat(8)}`],
])('a %s that claims thousands of pixels is no icon', (_, usual, vast) => {
  expect(cleanIcon(`data:image/png;base64,${usual}`)).not.toBeNull();
  expect(cleanIcon(`data:image/png;base64,${vast}`)).toBeNull();
});

test('officers stay within their levels, and the commander knows everything', () => {
  const all = Array(6).fill(true);
  const officers = cleanOfficers([
    { level: 9, unlocked: 0, strategies: all },
    { level: 2, unlocked: 3, strategies: [false, true, true, true] },
    null,
    {},
    {},
    { level: 1, unlocked: 1, strategies: [] },
  ]);
  // The list index gives the id, counted from 1. Level 9 is lowered to 6 and unlocked 0 raised to
  // 1, which leaves the first strategy alone. The second officer has three unlocked, so his fourth
  // strategy is dropped. null gives a beginner, and the sixth officer gets everything whatever was
  // sent.
  expect(officers).toHaveLength(6);
  expect(officers[0]).toEqual({ id: 1, level: 6, unlocked: 1, strategies: [true, ...Array(5).fill(false)] });
  expect(officers[1]?.strategies).toEqual([false, true, true, false, false, false]);
  expect(officers[2]).toEqual({ id: 3, level: 1, unlocked: 1, strategies: [true, ...Array(5).fill(false)] });
  expect(officers[5]).toEqual({ id: 6, level: 6, unlocked: 6, strategies: all });
});

test('only the last 24 map signals count, and only inside the battlefield', () => {
  const targets = Array.from({ length: 30 }, (_, x) => ({ kind: 'target', x, y: 5, endX: 9, player: 'me' }));
  expect(cleanSignals(targets)).toHaveLength(24);
  // Of 30 signals the first six are cut, so the list begins at x = 6. A target has no end point,
  // so endX goes, as does the unknown player field.
  expect(cleanSignals(targets)[0]).toEqual({ kind: 'target', x: 6, y: 5 });
  // The six valid signals come first and the 24 after them lie outside. An empty result shows that
  // the list is cut before it is checked; the other order would let the six through.
  const late = targets.map((signal, index) => (index < 6 ? signal : { ...signal, x: WIDTH + 1 }));
  expect(cleanSignals(late)).toEqual([]);
  const arrow = { kind: 'arrow', x: 0, y: 0, endX: WIDTH, endY: HEIGHT };
  // The far edges, WIDTH and HEIGHT, still count as inside. An arrow without a full end point, or
  // with NaN, is dropped.
  expect(cleanSignals([arrow, { ...arrow, endX: undefined }, { ...arrow, y: Number.NaN }])).toEqual([arrow]);
});

// "mars" is unknown, so the choices for 1970 are left empty and that era is incomplete, while 2030
// has all eight roles filled. An era keeps its empty record, unlike an empty roster.
test('a faction is complete for an era when every role has a known faction', () => {
  const modern = [
    'heavy',
    'tank',
    'ifv',
    'antitank_vehicle',
    'recon_vehicle',
    'combat_drone',
    'dog',
    'special',
  ];
  const choices = {
    '2030': Object.fromEntries(modern.map((role) => [role, 'india'])),
    '1970': { rifle: 'mars' },
  };
  const preset = cleanFaction({ icon: 5, choices });
  expect(preset).toEqual({ icon: null, choices: { '1970': {}, '2030': choices['2030'] } });
  expect(completeFaction(preset, '2030')).toBe(true);
  expect(completeFaction(preset, '1970')).toBe(false);
});
