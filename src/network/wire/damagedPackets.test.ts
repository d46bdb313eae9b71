/*
 * Sends a long run of packets through encoding and packing, damages each one, and demands that the
 * reader either refuses it for an expected reason or returns something harmless. The damage is of
 * two sorts: random bytes cut or replaced, and well-formed JSON with foreign names or values. The
 * seeded generator makes every choice repeatable. One decoder serves the whole run and reads the
 * intact frame before each damaged message.
 */
import { expect, test } from 'vitest';
import type { PatchRow } from '../../battle/players/frameColumns';
import { seededRandom } from '../../rules/seededRandom';
import { seal } from './envelope';
import { createDecoder } from './frameDecoder';
import { createEncoder } from './frameEncoder';
import type { JsonRecord } from './jsonValues';
import { type Chance, changingFrames, pick } from './testing/changingFrames';
import { OrvaneRiVoWire } from './wireModule';
import { textOf, utf8 } from './wireText';

const { pack, packForecast, unpack } = OrvaneRiVoWire;
const MESSAGES = 10_000;

/** Whatever else is thrown was not expected there. */
const REASONS = /^(Error|SyntaxError): |not valid for encoding utf-8|Maximum call stack size/;

test('damaged and hostile messages are refused with a reason, or read as harmless packets', () => {
  const next = seededRandom(7);
  const encoder = createEncoder();
  const decoder = createDecoder();
  let refused = 0;
  let last = '{"type":"battle.snapshot"}';
  for (const frame of changingFrames(3, MESSAGES)) {
    // About half the frames carry no rows, so both binary packs and plain texts get damaged.
    frame.patches = next() < 0.5 ? rows(next) : [];
    const compact = encoder.encode(frame) as Parameters<typeof pack>[0];
    const message = next() < 0.1 ? packForecast(forecast(next)) : pack(compact);
    const damaged = next() < 0.5 ? brokenBytes(message, next) : foreignMembers(message, next);
    // Gives the decoder the last intact frame, so a compact message has its base and what an
    // earlier damaged one left behind is replaced.
    decoder.decode(JSON.parse(last));
    try {
      const read = decoder.decode(typeof damaged === 'string' ? JSON.parse(damaged) : unpack(damaged));
      // Thrown as a `TypeError` on purpose: the `catch` below receives it too, and `REASONS` does
      // not accept that name, so the test fails. The same holds for the size check.
      if (!hasPlainPrototypes(read)) throw new TypeError('A packet has replaced a prototype');
      const size = JSON.stringify(read).length;
      // Some growth is normal, because a compact message is completed from the frame before;
      // `last.length` allows for that and the factor for the rest.
      if (size > 20 * damaged.length + last.length) throw new TypeError(`${size} bytes came out of few`);
    } catch (error) {
      expect(String(error)).toMatch(REASONS);
      refused++;
    }
    last = JSON.stringify(frame);
  }
  // Guards against damage so mild that the test would prove little.
  expect(refused).toBeGreaterThan(MESSAGES / 2);
  expect(Object.keys(Object.prototype)).toEqual([]);
});

function rows(next: Chance): PatchRow[] {
  return Array.from({ length: 3 }, (_, i) => [`a${i}`, 1, 500 * next(), 33, 'f', 6, 17]);
}

function forecast(next: Chance): Parameters<typeof packForecast>[0] {
  const track = [0, 1, 2].map((time) => [time, next(), next(), next(), next()]);
  return { type: 'battle.forecast', base: 0, tracks: [['a', track]] };
}

type Message = Uint8Array<ArrayBuffer> | string;

/** What a bad line does. */
function brokenBytes(message: Message, next: Chance): Message {
  const bytes = typeof message === 'string' ? utf8(message) : message;
  // Squaring draws the position towards the front, where the header lies: 0.5 becomes a quarter of
  // the way in.
  const at = Math.floor(bytes.length * next() ** 2);
  // One time in five the message is cut; otherwise one byte is replaced in a copy, the fraction
  // being dropped on storing.
  const broken = next() < 0.2 ? bytes.slice(0, at) : bytes.with(at, 256 * next());
  return typeof message === 'string' ? new TextDecoder().decode(broken) : broken;
}

/**
 * Deep enough nesting to strain recursive code; `REASONS` therefore admits an exhausted call
 * stack.
 */
const DEEP = 5000;
const FOREIGN = [
  '{"__proto__":{"polluted":true}}',
  '{"constructor":{"prototype":{"polluted":true}}}',
  '[]',
  '{}',
  'null',
  '1e999',
  '"text"',
  `${'['.repeat(DEEP)}${']'.repeat(DEEP)}`,
];

/** What a peer could write on purpose: some member gets another name, or another value. */
function foreignMembers(message: Message, next: Chance): Message {
  if (typeof message === 'string') return foreignText(message, next);
  const view = new DataView(message.buffer);
  // The length of the header stands at byte 4, low byte first, and its text begins at byte 8. The
  // view starts at the buffer's beginning, so `message` must start there as well.
  const end = 8 + view.getUint32(4, true);
  const header = foreignText(textOf(message.subarray(8, end)), next);
  // Sealing anew makes the length fit the altered header, so the damage gets past the envelope and
  // reaches the code that reads the members.
  return seal(view.getUint32(0), header, message.subarray(end));
}

function foreignText(text: string, next: Chance): string {
  const members = [...text.matchAll(/"\w+":/g)];
  const member = pick(members, next);
  const end = member.index + member[0].length;
  // `{"a":1}` becomes `{"__proto__":1}` here, or, for example, `{"a":null,"old":1}` below.
  if (next() < 0.3) return `${text.slice(0, member.index)}"__proto__":${text.slice(end)}`;
  // The old value goes on under a name that nobody reads.
  return `${text.slice(0, end)}${pick(FOREIGN, next)},"old":${text.slice(end)}`;
}

function hasPlainPrototypes(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return true;
  // `JSON.parse` makes `__proto__` an ordinary member, but assigning it to another object by name
  // would swap that object's prototype. This walk finds such a swap at any depth.
  const plain = Array.isArray(value) ? Array.prototype : Object.prototype;
  return (
    Object.getPrototypeOf(value) === plain && Object.values(value as JsonRecord).every(hasPlainPrototypes)
  );
}
