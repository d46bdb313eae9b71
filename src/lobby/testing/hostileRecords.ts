/** Would run in the page if it got there as markup. */
const MARKUP = `"'><img src=x onerror="globalThis.hacked=true"><b>`;
/**
 * Stands as the `factionIcon` of a seated player further down. The text is short, so a limit on
 * its length alone wouldn't stop it, while a square picture with sides of 16383 pixels, at four
 * bytes each, would fill about 1.07 billion bytes once unpacked.
 */
const WEBP_OF_16383_PIXELS = 'data:image/webp;base64,UklGRhYAAABXRUJQVlA4IAoAAAAwAQCdASr/P/8/';

/**
 * Puts one and the same object into the seats, the roster and the profile, so that a single bad
 * value reaches all three places where a room tells of a player. It stands first in both lists
 * whatever its own `slot` says: with a `slot` of 1e308 it is still at index 0. The keys don't
 * clash with `name` or `state`, so a row can spread this beside them.
 */
const seated = (member: unknown) => ({ seats: [member], roster: [member], profile: member });

/** What a player could make others see of himself and his room, if nobody checked it. */
export const HOSTILE_ROOMS: readonly (readonly [what: string, fields: object])[] = [
  ['markup as its name', { name: MARKUP }],
  [
    'markup as a player',
    seated({ player: MARKUP, name: MARKUP, faction: MARKUP, factionIcon: MARKUP, slot: 0 }),
  ],
  ['markup as its state and host', { state: MARKUP, host: MARKUP, country: MARKUP, createdAt: MARKUP }],
  [
    'markup among its settings',
    { settings: { artillery: MARKUP }, effective: { mapId: MARKUP, persona: MARKUP } },
  ],
  [
    'a name without an end',
    { name: '长'.repeat(100_000), ...seated({ name: 'W'.repeat(100_000), slot: 0 }) },
  ],
  [
    'words without an end',
    { state: 'W'.repeat(99), effective: { persona: 'W'.repeat(99), mapId: 'W'.repeat(99) } },
  ],
  [
    'a name that is piled up',
    { name: `a${'\u0301\u0302'.repeat(200)}`, ...seated({ name: `a${'\u0301'.repeat(200)}`, slot: 0 }) },
  ],
  ['a name that turns lines round', { name: '\u202Eأحمد\u2066', ...seated({ name: '\u202Eأحمد', slot: 0 }) }],
  ['a name of many lines', { name: 'a\n\n\u2028\n\nb', ...seated({ name: 'a\n\n\n\nb', slot: 0 }) }],
  [
    'a picture that takes a gigabyte',
    seated({ name: 'x', faction: 'usa', factionIcon: WEBP_OF_16383_PIXELS, slot: 0 }),
  ],
  [
    'names of what every record inherits',
    {
      state: 'constructor',
      country: '__proto__',
      ...seated({ faction: 'constructor', rank: 'toString', slot: 'length' }),
    },
  ],
  ['a number in place of its players', { seats: 5, roster: 5, lockedSlots: 5 }],
  [
    'players that are none',
    { seats: [5, 'x', [], true], roster: [null, 5, 'x', []], settings: 5, effective: null },
  ],
  [
    'a thousand players',
    { seats: Array(1000).fill({ name: 'x', slot: 1 }), roster: Array(1000).fill({ name: 'x', slot: 1 }) },
  ],
  [
    'numbers beyond all bounds',
    { effective: { scouts: 1e308, artillery: -1e308 }, ...seated({ rank: 1e308, slot: 1e308 }) },
  ],
];
