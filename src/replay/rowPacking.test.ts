import { expect, test } from 'vitest';
import { type ActorRow, DYNAMIC, type RecordingChunk, type RecordingFrame } from './recordingTypes';
import { packChunk, unpackChunk } from './rowPacking';

const row = (index: number, values: Partial<Record<(typeof DYNAMIC)[number], unknown>>, moves = false) => [
  index,
  ...DYNAMIC.map((column) => values[column] ?? null),
  moves,
];

const chunkOf = (...frames: ActorRow[][]): RecordingChunk => ({
  definitions: [],
  events: [],
  frames: frames.map(
    (units, t) => ({ t, rows: [units, [], [], [], [], [], []] }) as unknown as RecordingFrame,
  ),
});

const packedRows = (chunk: RecordingChunk) => packChunk(chunk).frames.map((frame) => frame.rows[0]);

test('a row keeps what has changed since the last row of the same actor', () => {
  const start = { x: 10, y: 20, heading: 0, hp: 100 };
  const hurt = { ...start, x: 12, hit: { time: 3 } };
  const chunk = chunkOf(
    [row(3, start)],
    [row(3, { ...start, x: 12 })],
    [row(3, hurt), row(0, { x: 12 })],
    [row(3, { ...hurt, hit: { time: 3 } })],
    [row(3, { ...hurt, hit: null }, true)],
  );
  const bit = (column: (typeof DYNAMIC)[number]) => 2 ** DYNAMIC.indexOf(column);
  expect(packedRows(chunk)).toEqual([
    [[3, 2 ** 30 + 43, 10, 20, 0, 100, false]],
    [[3, 1, 12]],
    [
      [3, bit('hit'), { time: 3 }],
      [0, 2 ** 30 + 1, 12, false],
    ],
    [[3, 0]],
    [[3, 2 ** 30 + bit('hit'), null, true]],
  ]);
  expect(unpackChunk(packChunk(chunk))).toStrictEqual(chunk);
});

test.each<[name: string, fault: object, message: string]>([
  ['another encoding', { encoding: 'delta-v2' }, '战局编码无效'],
  ['too many frames', { frames: Array(17).fill({ rows: [] }) }, '战局编码无效'],
  ['six actor lists', { frames: [{ rows: Array(6).fill([]) }] }, '战局单位分组无效'],
  ['something that is no list', { frames: [{ rows: [1, [], [], [], [], [], []] }] }, '战局单位数量无效'],
  ...[[null], [[0.5, 0]], [[0, 2 ** 31]], [[0, -1]], [['0', 0]]].map((rows): [string, object, string] => [
    JSON.stringify(rows),
    packed(rows),
    '战局增量无效',
  ]),
  ['a value too many', packed([[0, 1, 5, 6]]), '战局增量长度无效'],
  ['a value too few', packed([[0, 3, 5]]), '战局增量长度无效'],
])('%s is refused', (_, fault, message) => {
  const chunk = { definitions: [], frames: [], events: [], encoding: 'delta-v1', ...fault };
  expect(() => unpackChunk(chunk as unknown as RecordingChunk)).toThrow(message);
});

function packed(rows: unknown[]): object {
  return { frames: [{ rows: [rows, [], [], [], [], [], []] }] };
}
