/*
 * Pins down the text form of a data graph: a round trip that keeps identity, gaps and unusual
 * numbers, two exact texts, and two tables of refusals, one for writing and one for reading. Texts
 * consist of a root and a numbered list of nodes, and a reference names a node by its index. Each
 * table row lays its own options over a common set and names the reason that the error message
 * must contain. The last test compares the byte count with what the platform's own encoder
 * produces.
 */
import { expect, test } from 'vitest';
import type { GraphOptions } from './graphFormat';
import { OrvaneRiVoStateGraph } from './stateGraph';

const { byteLength, decode, encode } = OrvaneRiVoStateGraph;
/**
 * Admits every name, yet the tables below still expect constructor and __proto__ to be refused, so
 * those refusals do not depend on this function.
 */
const ANY: GraphOptions = { allowKey: () => true };

/**
 * The start of each text, written out by hand so that a change in the order of members or in the
 * version number shows up as a failure.
 */
const HEAD = '{"format":"orv-state-graph","version":1,';

/** A list may have places where nothing stands. */
function withGap(list: unknown[], place: number): unknown[] {
  // Deleting leaves the length as it is and removes the member itself. Assigning undefined would
  // create a real member, which is written as ["u"] and not as ["h"].
  delete list[place];
  return list;
}

test('a graph comes back with everything that plain text would lose', () => {
  const shared = withGap([1, 2, 3], 1);
  // Looks the same as the other object key below, but a Map tells objects apart by identity, so
  // both entries have to survive.
  const key = { x: 0 };
  const state: Record<string, unknown> = {
    numbers: [-0, Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY, 0.1, undefined],
    shared,
    again: shared,
    map: new Map<unknown, unknown>([
      [key, 'a'],
      [{ x: 0 }, 'b'],
      [1, new Set([null, 'é'])],
    ]),
    dictionary: Object.assign(Object.create(null), { text: '"\\[' }),
  };
  // Closes a cycle, which a writer that simply followed members would never leave.
  state.self = state;
  const text = encode(state, ANY);
  const read = decode(text, ANY) as typeof state;
  // Strict equality tells a gap from undefined, but not one shared list from two equal ones; the
  // identity checks after it cover that.
  expect(read).toStrictEqual(state);
  expect(read.self).toBe(read);
  expect(read.again).toBe(read.shared);
  expect(1 in (read.shared as unknown[])).toBe(false);
  expect(Object.getPrototypeOf(read.dictionary)).toBe(null);
  // Writing the result again must give the same text, so the order of members and the numbering of
  // nodes survive reading as well.
  expect(encode(read, ANY)).toBe(text);
});

test('other versions of the game read these texts', () => {
  // The list is undefined, a gap and "a", which become ["u"], ["h"] and "a" in the text.
  const list = withGap([undefined, 1, 'a'], 1);
  const record = { list, again: list };
  // The record is node 0 and the list node 1. Both members point at ["r",1], so the list is
  // written only once.
  expect(encode(record, ANY)).toBe(
    `${HEAD}"root":["r",0],"nodes":[["o",[["list",["r",1]],["again",["r",1]]]],["a",[["u"],["h"],"a"]]]}`,
  );
  // A plain value stands in the root itself and needs no node.
  expect(encode(5, ANY)).toBe(`${HEAD}"root":5,"nodes":[]}`);
});

/**
 * An instance has a prototype of its own, and the table expects it to be refused although its only
 * member is a plain number.
 */
class Unit {
  hp = 1;
}

// The byte row tells bytes from characters: 50 signs of three bytes each make 150 bytes, and with
// 76 bytes around them the text has 226, over the limit of 200, while it counts only 126
// characters. In the node row the outer list counts too, so two empty lists inside it make three
// nodes. The depth row nests two levels below the root where one is allowed.
test.each<[reason: string, value: unknown, options?: Partial<GraphOptions>]>([
  ['invalid limit', 1, { depth: 65 }],
  ['field whitelist required', 1, { allowKey: undefined }],
  ['byte limit', ['文'.repeat(50)], { bytes: 200 }],
  ['string limit', 'abc', { string: 2 }],
  ['NaN', [Number.NaN]],
  ['unsupported value', [() => 1]],
  ['depth limit', { a: { b: {} } }, { depth: 1 }],
  ['node limit', [[], []], { nodes: 2 }],
  ['edge limit', [1, 2, 3], { edges: 2 }],
  ['symbol field', { [Symbol('s')]: 1 }],
  ['array limit', [1, 2, 3], { items: 2 }],
  ['array field', Object.assign([1], { extra: 1 })],
  ['accessor', Object.defineProperty([1], 0, { get: () => 1 })],
  ['collection field', Object.assign(new Map(), { extra: 1 })],
  ['unsupported prototype', new Unit()],
  ['unsupported prototype', new Date(0)],
  ['record limit', { a: 1, b: 2 }, { items: 1 }],
  ['forbidden field b', { a: 1, b: 2 }, { allowKey: (key) => key === 'a' }],
  ['forbidden field constructor', { constructor: 1 }],
  ['non-data field', Object.defineProperty({}, 'a', { enumerable: true, get: () => 1 })],
])('a graph is not written: %s', (reason, value, options) => {
  // Options come after ANY in the spread, so a row can also take allowKey away by setting it to
  // undefined.
  expect(() => encode(value, { ...ANY, ...options })).toThrow(`State graph: ${reason}`);
});

/**
 * Puts both parts in as raw JSON without checking them, so a row can describe a text that the
 * writer would not produce.
 */
const graph = (root: string, nodes: string) => `${HEAD}"root":${root},"nodes":[${nodes}]}`;

// The row of 13 open brackets is not valid JSON either, so its expected reason shows that nesting
// is measured before parsing. The number 1e999 is valid JSON but parses to Infinity. A reference
// to node 1 fails where only node 0 exists, and the tag for a gap fails as a root. Nodes that the
// root does not lead to are refused, even when the root is a plain number.
test.each<[reason: string, text: string, options?: Partial<GraphOptions>]>([
  ['byte limit', graph('1', ''), { bytes: 20 }],
  ['JSON nesting limit', '['.repeat(13)],
  ['invalid JSON', '{'],
  ['header', '[]'],
  ['header', graph('1', '').replace('"version":1', '"version":2')],
  ['node limit', graph('["r",0]', '["a",[["r",1]]],["a",[]]'), { nodes: 1 }],
  ['node', graph('["r",0]', '["a"]')],
  ['node type', graph('["r",0]', '["x",[]]')],
  ['edge limit', graph('["r",0]', '["a",[1,["h"]]]'), { edges: 1 }],
  ['nonfinite number', graph('1e999', '')],
  ['string limit', graph('"abc"', ''), { string: 2 }],
  ['scalar', graph('{}', '')],
  ['reference', graph('["r",1]', '["a",[]]')],
  ['scalar tag', graph('["h"]', '')],
  ['duplicate set entry', graph('["r",0]', '["s",[0,["z"]]]')],
  ['entry', graph('["r",0]', '["o",[["a"]]]')],
  ['forbidden field __proto__', graph('["r",0]', '["o",[["__proto__",1]]]')],
  ['duplicate key', graph('["r",0]', '["m",[[1,1],[1,2]]]')],
  ['depth limit', graph('["r",0]', '["a",[["r",1]]],["a",[["r",2]]],["a",[]]'), { depth: 1 }],
  ['unreachable node', graph('["r",0]', '["a",[]],["a",[]]')],
  ['unreachable node', graph('1', '["a",[]]')],
])('a text is refused: %s', (reason, text, options) => {
  expect(() => decode(text, { ...ANY, ...options })).toThrow(`State graph: ${reason}`);
});

test('texts are measured as they are sent', () => {
  // The first text has 4 UTF-16 units more or less hidden in its signs: it takes 2 + 3 + 4 = 9
  // bytes. The empty text must give 0.
  for (const text of ['é€😀', 'plain', ''])
    expect(byteLength(text)).toBe(new TextEncoder().encode(text).length);
  // Half of a surrogate pair counts as 3 bytes, the size of the replacement character that UTF-8
  // encoders write for it.
  expect(byteLength('\ud800')).toBe(3);
});
