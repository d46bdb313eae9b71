/*
 * Runs the frame encoder and decoder against each other, as the two ends of one connection. Both
 * keep the last frame as the base of the next, so the order of calls matters and a test makes its
 * own pair. Packets pass through JSON text on the way, which gives the decoder objects of its own.
 * Beyond the round trip, the tests pin the exact form of compact frames, the refusal of damaged
 * ones and the recovery after it, and that old lists can be collected.
 */
import { setTimeout } from 'node:timers/promises';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { expect, test } from 'vitest';
import type { Packet } from '../../records/orderPackets';
import type { CompactFrame } from './compactFrame';
import { createDecoder } from './frameDecoder';
import { createEncoder } from './frameEncoder';
import { changingFrames } from './testing/changingFrames';

/**
 * Every frame here shares these same arrays, yet compact frames still carry them: the encoder
 * forgets such members after each frame, so they count as new.
 */
const NOTHING = { events: [], changed: [], patches: [], added: [], removed: [] };
/**
 * One id is a number and one a text, to show where ids turn into text. The long `kind` makes the
 * whole list longer than its delta, and `area` vanishes in JSON.
 */
const SHOTS = [
  { id: 17, x: 1, y: 2, area: undefined, kind: 'a long text that is worth not being sent twice' },
  { id: 'b', x: 3, y: 4, kind: 'another' },
];

function frame(sequence: number, members: object = {}): Packet {
  return { type: 'battle.frame', sequence, ...NOTHING, display: {}, ...members };
}

/**
 * Drops undefined members, turns NaN into null and -0 into 0, and shares no object with the
 * sender.
 */
function overTheLine(packet: unknown): Packet {
  return JSON.parse(JSON.stringify(packet));
}

test('a page reads from compact frames what whole ones would have told', () => {
  const encoder = createEncoder();
  const decoder = createDecoder();
  let compact = 0;
  for (const sent of changingFrames(1, 400)) {
    const packet = overTheLine(encoder.encode(sent));
    if (packet.type === 'battle.compact') compact++;
    const read = decoder.decode(packet);
    // Compared with the sent frame as its text tells it, since undefined members can't arrive.
    expect(read).toEqual(overTheLine(sent));
    // The page may do with its frame what it likes.
    for (const member of Object.values(read)) if (Array.isArray(member)) member.length = 0;
  }
  // Without this the test would also pass if every frame travelled whole.
  expect(compact).toBeGreaterThan(300);
});

// `compact` replaces whole members of the expected frame, while `set` only adds to `fields.set`.
// Patches name items by text, '17', but `order` keeps the ids as they are, 17. The short list goes
// whole because as JSON it takes 18 characters and its delta 49. NaN and infinity are both null in
// JSON, and 0 and -0 both 0, so neither pair is a change; a nested record with its members in
// another order is one.
test.each<{ what: string; old: object; now: object; compact: Partial<CompactFrame>; set?: object }>([
  {
    what: 'one member of one item',
    old: { projectiles: SHOTS },
    now: { projectiles: [{ ...SHOTS[0], x: 5 }, SHOTS[1]] },
    compact: { collections: { projectiles: { add: [], patch: [['17', { x: 5 }, []]], remove: [] } } },
  },
  {
    what: 'other places in a list',
    old: { display: { flights: SHOTS } },
    now: { display: { flights: [SHOTS[1], SHOTS[0]] } },
    compact: {
      collections: { 'display.flights': { add: [], patch: [], remove: [], order: ['b', 17] } },
    },
  },
  {
    what: 'a short list whole, since its changes take longer',
    old: { bases: [{ id: 'b', x: 1 }] },
    now: { bases: [{ id: 'b', x: 2 }] },
    compact: { collections: {} },
    set: { bases: [{ id: 'b', x: 2 }] },
  },
  {
    what: 'a list without ids whole, and nothing of an equal one',
    old: { targetBeams: [{ x: 1 }], explosions: [{ x: 1 }] },
    now: { targetBeams: [{ x: 2 }], explosions: [{ x: 1 }] },
    compact: { collections: {} },
    set: { targetBeams: [{ x: 2 }] },
  },
  {
    what: 'members and lists that are gone',
    old: { phase: 'running', bases: SHOTS, display: { finale: null, research: SHOTS } },
    now: { phase: undefined, display: {} },
    compact: {
      fields: { set: { sequence: 2, ...NOTHING }, remove: ['phase', 'bases'] },
      display: { set: {}, remove: ['finale', 'research'] },
    },
  },
  {
    what: 'numbers by what their text says',
    old: { a: Number.NaN, b: 0, c: 1, d: { x: 1, y: 2 } },
    now: { a: Number.POSITIVE_INFINITY, b: -0, c: '1', d: { y: 2, x: 1 } },
    compact: {},
    set: { c: '1', d: { y: 2, x: 1 } },
  },
])('peers get $what', ({ old, now, compact, set = {} }) => {
  const encoder = createEncoder();
  const first = frame(1, old);
  // With no base yet, the very same object comes back, not a copy.
  expect(encoder.encode(first)).toBe(first);
  expect(encoder.encode(frame(2, now))).toEqual({
    type: 'battle.compact',
    base: 1,
    sequence: 2,
    fields: { set: { sequence: 2, ...NOTHING, ...set }, remove: [] },
    display: { set: {}, remove: [] },
    collections: {},
    ...compact,
  });
});

test('a snapshot begins anew at both ends, and other packets pass by', () => {
  const encoder = createEncoder();
  const decoder = createDecoder();
  const pass = (packet: Packet) => decoder.decode(overTheLine(encoder.encode(packet)));
  pass(frame(1));
  // The acknowledgement has a sequence too, but must not become the base: the next frame still
  // builds on 1.
  pass({ type: 'battle.ack', sequence: 9 });
  const second = encoder.encode(frame(2));
  expect(second).toMatchObject({ type: 'battle.compact', base: 1 });
  expect(decoder.decode(overTheLine(second))).toEqual(frame(2));
  pass({ type: 'battle.snapshot', state: {} });
  // The same packet was good two lines earlier; only the snapshot in between has taken its base
  // away.
  expect(() => decoder.decode(overTheLine(second))).toThrow('Missing battle frame base');
  expect(encoder.encode(frame(3)).type).toBe('battle.frame');
});

/** Changes a good compact frame, of a list with the items 17 and "b". */
type Damage = (compact: CompactFrame) => void;

/**
 * Replaces the good change of the projectiles by an empty delta with the given members, so that
 * only these can be at fault.
 */
const list = (delta: object): Damage => {
  return ({ collections }) => {
    collections.projectiles = { add: [], patch: [], remove: [], ...delta };
  };
};

// `keepsBase` marks damage found before the decoder lets go of its base: a wrong base, a missing
// transient field, unreadable `fields`. All other damage shows during the rebuilding, when the
// base is already gone. Ids are compared as text, so 17 and '17' are duplicates.
test.each<[message: string, damage: Damage, keepsBase?: boolean]>([
  ['Missing battle frame base', (c) => Object.assign(c, { base: 0 }), true],
  ['Missing transient battle fields', (c) => delete c.fields.set.changed, true],
  ['Malformed battle frame', (c) => Object.assign(c, { fields: null }), true],
  ['Malformed battle frame', (c) => Object.assign(c, { collections: undefined })],
  ['Malformed battle frame', (c) => Object.assign(c.display, { remove: undefined })],
  ['Malformed battle frame', (c) => Object.assign(c.fields.set, { display: 'text' })],
  ['Malformed battle frame', list({ patch: undefined })],
  ['Malformed battle frame', list({ add: [null] })],
  ['Unsafe wire key', (c) => Object.assign(c.fields, { set: withMember('__proto__', c.fields.set) })],
  ['Unsafe wire key', (c) => Object.assign(c.display.set, { prototype: {} })],
  ['Unsafe wire key', list({ patch: [['b', { constructor: {} }, []]] })],
  ['Unknown wire collection', (c) => Object.assign(c.collections, { units: {} })],
  ['Unknown wire collection', (c) => Object.assign(c, { collections: withMember('__proto__', {}) })],
  ['Invalid wire collection base', (c) => Object.assign(c.fields.set, { projectiles: [SHOTS[0], SHOTS[0]] })],
  ['Duplicate wire actor', list({ add: [{ id: '17' }], order: [17, 'b', '17'] })],
  ['Missing wire actor', list({ patch: [['c', {}, []]] })],
  ['Invalid wire order', list({ remove: ['b', 'gone'] })],
  ['Invalid wire actor order', list({ order: ['b', 'c'] })],
  ['Invalid wire actor order', list({ order: ['b', 'b'] })],
  ['Invalid wire frame', (c) => Object.assign(c.fields.set, { type: 'battle.snapshot' })],
  ['Invalid wire frame', (c) => Object.assign(c, { sequence: 3 })],
])('a compact frame is refused: %s', (message, damage, keepsBase = false) => {
  const encoder = createEncoder();
  const decoder = createDecoder();
  decoder.decode(overTheLine(encoder.encode(frame(1, { projectiles: SHOTS }))));
  const projectiles = [{ ...SHOTS[0], x: 5 }, SHOTS[1]];
  const good = overTheLine(encoder.encode(frame(2, { projectiles })));
  // A second copy, so that the damage leaves `good` fit to be sent afterwards.
  const bad = overTheLine(good) as unknown as CompactFrame;
  damage(bad);
  expect(() => decoder.decode(overTheLine(bad))).toThrow(message);
  // A good frame after a bad one works only if the base survived; otherwise it is refused as well.
  if (keepsBase) expect(decoder.decode(good)).toEqual(frame(2, { projectiles }));
  else expect(() => decoder.decode(good)).toThrow('Missing battle frame base');
  // A whole frame closes the gap without the encoder knowing of it: its own last frame is also 2,
  // so its next delta fits.
  decoder.decode(frame(2, { projectiles }));
  const next = overTheLine(encoder.encode(frame(3, { projectiles })));
  expect(decoder.decode(next)).toEqual(frame(3, { projectiles }));
});

/** With a member of its own as only parsed text has it. */
function withMember(name: string, record: object): object {
  // Written in an object literal or assigned, `__proto__` would set the prototype; JSON.parse
  // makes it a member of its own. The placeholder '?' is therefore renamed in the text.
  return JSON.parse(
    JSON.stringify({ ...record, '?': { polluted: true } }).replace('"?"', JSON.stringify(name)),
  );
}

test('lists that have been replaced leave the memory, however long the battle', async () => {
  setFlagsFromString('--expose-gc');
  // The flag comes after this context was made, so `gc` is taken from a new one.
  const collectGarbage = runInNewContext('gc') as () => void;
  const encoder = createEncoder();
  const lists = Array.from({ length: 20 }, (_, sequence) => {
    const projectiles = [{ id: 'a', x: sequence }];
    encoder.encode(frame(sequence, { projectiles }));
    // Only a weak reference leaves the callback; a list that lives on is held by the encoder or
    // its caches.
    return new WeakRef(projectiles);
  });
  // What has just been looked at stays until the next task.
  await setTimeout();
  collectGarbage();
  // Not zero, since the encoder holds the last frame, and the change remembered for its list holds
  // the list before.
  expect(lists.filter((list) => list.deref()).length).toBeLessThan(5);
});
