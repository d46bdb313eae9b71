/*
 * Pins down the binary form of battle frames from both sides: exact bytes, the size of each kind
 * of cell, full round trips, and the errors for rows or packs that break the rules. Packs that
 * `pack` would not write are built directly with `seal`, so the reader is tested apart from the
 * writer.
 */
import { expect, test } from 'vitest';
import type { FrameCell, PatchRow } from '../../battle/players/frameColumns';
import { pack } from './battlePack';
import type { BattleFrame } from './battlePackets';
import { seal } from './envelope';
import { createEncoder } from './frameEncoder';
import { changingFrames } from './testing/changingFrames';
import { unpack } from './wireModule';

/**
 * Written out here instead of imported, so a changed constant in the packing code makes these
 * tests fail.
 */
const PACK = 0x4f525601;

function frame(patches: PatchRow[], members: object = {}): BattleFrame {
  return { type: 'battle.frame', sequence: 1, patches, ...members } as BattleFrame;
}

function packed(rows: PatchRow[]): Uint8Array {
  const bytes = pack(frame(rows));
  if (typeof bytes === 'string') throw new Error('A frame with rows stayed text');
  return bytes;
}

test('other versions of the game read these bytes', () => {
  const text = '[{"type":"battle.frame","sequence":1},["a",7],["文"]]';
  const header = new TextEncoder().encode(text);
  // The first row has 2 cells: column 1 of kind 5 holds 300 as `2c 01`, low byte first, and column
  // 33 of kind 4 takes its text from the header. The second row has 1 cell: column 6 of kind 2,
  // which is `true` and needs no further bytes.
  const rows = [2, 1, 5, 0x2c, 0x01, 33, 4, 1, 6, 2];
  expect([
    ...packed([
      ['a', 1, 300, 33, '文'],
      [7 as never, 6, true],
    ]),
  ]).toEqual([...[0x4f, 0x52, 0x56, 0x01, header.length, 0, 0, 0], ...header, ...rows]);
});

// The third entry is needed only where the value read differs from the one written. Negative zero
// travels as whole number 0; NaN and `undefined` come back as `null`.
test.each<[value: unknown, size: number, read?: FrameCell]>([
  [0, 2],
  [-0, 2, 0],
  [65535, 2],
  [65536, 8],
  [-1, 2],
  [-32768, 2],
  [-32769, 8],
  [0.1, 8],
  [Number.NaN, 0, null],
  [undefined, 0, null],
  [null, 0],
  [true, 0],
  [false, 0],
  ['', 0],
])('a cell of %s takes %i bytes beside its column and kind', (value, size, read = value as FrameCell) => {
  const bytes = packed([['a', 255, value as FrameCell]]);
  const header = JSON.stringify([frame([]), ['a'], value === '' ? [''] : []]).replace(',"patches":[]', '');
  // 8 bytes of envelope, the header, 1 byte for the number of cells, 2 for column and kind, then
  // the value. The header is plain ASCII here, so its length in characters equals its length in
  // bytes.
  expect(bytes.length).toBe(8 + header.length + 1 + 2 + size);
  expect(unpack(bytes)).toEqual(frame([['a', 255, read]]));
});

test('a whole frame brings every shot, whichever have come, changed or gone since the last one', () => {
  for (const sent of changingFrames(2, 300)) {
    const packet = { ...sent, patches: [['a', 1, 1]] };
    expect(unpack(pack(packet as never) as Uint8Array)).toEqual(JSON.parse(JSON.stringify(packet)));
  }
  // Each of these characters takes three bytes in UTF-8, so the header grows to some 900,000
  // bytes; the second event shows that what follows the long text arrives too.
  const long = frame([['a', 1, 1]], { events: ['文'.repeat(300_000), 'the end'] });
  expect(unpack(pack(long) as Uint8Array)).toEqual(long);
});

test('a compact frame gets its rows back, and a frame without rows stays text', () => {
  const encoder = createEncoder();
  encoder.encode(frame([]));
  // The rows have two cells, one and none: a row with nothing but its id is valid and must
  // survive.
  const compact = encoder.encode(frame([['a', 1, 'x', 2, 'y'], ['b', 1, 'z'], ['c']], { sequence: 2 }));
  expect(unpack(pack(compact) as Uint8Array)).toEqual(compact);
  expect(pack(frame([]))).toBe(JSON.stringify(frame([])));
});

// A row is an id followed by pairs, so an even length is wrong. The second row has 513 entries,
// which makes 256 cells, one more than a byte can count.
test.each<[message: string, row: unknown[]]>([
  ['Invalid patch row', ['a', 1]],
  ['Invalid patch row', ['a', ...Array(512).fill(1)]],
  ['Invalid patch column', ['a', 0, 1]],
  ['Invalid patch column', ['a', 256, 1]],
  ['Invalid patch column', ['a', 1.5, 1]],
  ['Unsupported patch value', ['a', 1, {}]],
])('no row is packed that nobody could read: %s', (message, row) => {
  expect(() => packed([row as PatchRow])).toThrow(message);
});

const FRAME = { type: 'battle.frame' };

// The numbers are the bytes behind the header: the count of cells, then column, kind and value for
// each. The eight bytes ending in `f0 7f` are infinity as a little-endian float.
test.each<[message: string, header: unknown, rows: number[]]>([
  ['Invalid binary battle rows', {}, []],
  ['Invalid binary battle rows', [FRAME, null, []], []],
  ['Invalid binary battle rows', [FRAME, [{}], []], [0]],
  ['Truncated binary battle row', [FRAME, ['a'], []], []],
  ['Truncated binary battle row', [FRAME, ['a'], []], [1, 1]],
  ['Truncated binary battle row', [FRAME, ['a'], []], [1, 1, 5, 0]],
  ['Invalid binary battle column', [FRAME, ['a'], []], [1, 0, 0]],
  ['Non-finite binary battle value', [FRAME, ['a'], []], [1, 1, 1, 0, 0, 0, 0, 0, 0, 0xf0, 0x7f]],
  ['Missing battle string', [FRAME, ['a'], []], [1, 1, 4]],
  ['Invalid binary battle value', [FRAME, ['a'], []], [1, 1, 7]],
  ['Invalid binary battle length', [FRAME, ['a'], []], [0, 0]],
  ['Invalid binary battle length', [FRAME, ['a'], ['left over']], [0]],
  ['Invalid binary battle packet', [{ type: 'battle.ack' }, ['a'], []], [0]],
  ['Invalid binary battle packet', [{ type: 'battle.compact' }, ['a'], []], [0]],
  ['Invalid binary battle packet', [null, ['a'], []], [0]],
])('a pack is refused: %s', (message, header, rows) => {
  expect(() => unpack(seal(PACK, JSON.stringify(header), new Uint8Array(rows)))).toThrow(message);
});

test('a text is refused that was cut, or is no message', () => {
  const bytes = packed([['a', 1, 1]]);
  expect(() => unpack(bytes.slice(0, 7))).toThrow('Invalid binary battle header');
  expect(() => unpack(bytes.slice(0, 20))).toThrow('Truncated battle header');
  expect(() => unpack(new Uint8Array(20))).toThrow('Invalid binary battle header');
  // Byte 10 lies in the header's text, and 0xff occurs nowhere in valid UTF-8. The message is left
  // open because only the refusal matters.
  bytes[10] = 0xff;
  expect(() => unpack(bytes)).toThrow();
});
