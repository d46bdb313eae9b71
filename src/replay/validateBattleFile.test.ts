/*
 * Checks the validation of battle files by damaging a valid one. Each case parses a new copy of
 * the same text, breaks one thing in it and expects the exact message for that. Two more tests
 * show that the intact file passes with its chunks unpacked, and that values right at the limits
 * are accepted.
 */
import { expect, test } from 'vitest';
import { type BattleFile, DYNAMIC } from './recordingTypes';
import { packChunk } from './rowPacking';
import { validate } from './validateBattleFile';

/**
 * The pair has to exist in the fleet, or the intact file would already fail.
 */
const WAVE = { faction: 'usa', era: '1970' };

/** Two chunks with one soldier, as text: each case gets a file of its own. */
const FILE = JSON.stringify({
  format: 'orvane-battle',
  version: 1,
  meta: { player: '指挥官', duration: 2, parts: [part(0, 0.5, 1), part(1, 1, 2)] },
  chunks: [packChunk(chunk(0.5, 1)), chunk(1, 2)],
});

function part(index: number, start: number, end: number) {
  return { index, start, end };
}

function chunk(...times: number[]): BattleFile['chunks'][number] {
  // Place 0 in the definitions, then x and y. The rest only has to bring the row to its full
  // length, as validation looks at the first three entries.
  const row = [0, 10, 20, ...Array(DYNAMIC.length - 2).fill(null), false];
  const airshow = { waves: [WAVE] };
  const facilities = { formations: [{ id: 'f1' }], enemyGroups: [], research: [], bases: [{}] };
  const shell = { mapId: 'neon', ...facilities, airshow };
  // A zoom of 0.6 is the lowest that passes; a case below tries 0.59.
  const camera = { x: 1, y: 1, zoom: 0.6, pitch: 90, yaw: 0 };
  const frame = { shell, rows: [[row], [], [], [], [], [], []], camera, projectiles: [], wrecks: [] };
  return {
    definitions: [{ id: 'soldier-1.a_B' }],
    frames: times.map((t) => ({ ...frame, t })),
    events: [{ id: 1, time: times[0], type: 'impact' }],
  };
}

const open = () => JSON.parse(FILE) as BattleFile;

test('a file is answered with plain chunks', () => {
  // The first chunk was packed and the second was not, yet both come back plain. The second begins
  // at 1, where the first ends: equal times are allowed.
  expect(validate(open()).chunks).toStrictEqual([chunk(0.5, 1), chunk(1, 2)]);
});

/**
 * One array that is referred to many times. The check counts its entries again at each reference,
 * so 41 references exceed the limit of 40 million values without the memory for them.
 */
const MILLION = Array(1_000_000).fill(0);

// Always on the second chunk, whose rows are plain.
type Damage = (file: BattleFile, chunk: BattleFile['chunks'][number]) => unknown;
const second = (file: BattleFile) => file.chunks[1];
const set = (target: object, values: object) => Object.assign(target, values);

// `nested(24)` hangs on a key of the file and so begins at depth 1, which puts its innermost value
// at 25, one beyond the limit. The `__proto__` case goes through JSON.parse because an object
// literal would set the prototype and leave no key to find.
test.each<[string, Damage]>([
  ['不是支持的战局文件', (file) => set(file, { version: 2 })],
  ['不是支持的战局文件', (file) => set(file, { chunks: [] })],
  ['不是支持的战局文件', (file) => set(file, { chunks: Array(20_001).fill(null) })],
  ['战局文件结构过大', (file) => set(file, { deep: nested(24) })],
  ['战局文件结构过大', (file) => set(file, { many: Array(41).fill(MILLION) })],
  ['战局数值无效', (file) => set(file, { value: 10_000_000_000_001 })],
  ['战局文字含无效内容', (file) => set(file.meta, { player: "O'Neil" })],
  ['战局文字含无效内容', (file) => set(file.meta, { player: 'x'.repeat(2001) })],
  ['战局含禁止字段', (file) => set(file.meta, { stats: JSON.parse('{"__proto__": {"x": 1}}') })],
  ['战局含禁止字段', (file) => set(file.meta, { player: { toString: 1 } })],
  ['战局编码无效', (file) => set(file.chunks[0], { encoding: 'x' })],
  ['战局索引不完整', (file) => file.meta.parts.pop()],
  ['战局分块无效', (file) => file.chunks.splice(1, 1, null as never)],
  ['战局分块无效', (_, chunk) => set(chunk, { frames: [] })],
  ['战局索引无效', (file) => set(file.meta.parts[1], { index: 2 })],
  ['单位编号无效', (_, chunk) => set(chunk.definitions[0], { id: 'a b' })],
  ['回放帧无效', (_, chunk) => set(chunk.frames[0], { t: 0.9 })],
  ['回放帧无效', (_, chunk) => set(chunk.frames[0], { wrecks: [null] })],
  [
    '回放帧无效',
    (_, chunk) => set(chunk.frames[0].shell, { airshow: { waves: [{ ...WAVE, faction: 'mars' }] } }),
  ],
  ['单位列表无效', (_, chunk) => set(chunk.frames[0].rows, [5])],
  ['单位回放数据无效', (_, chunk) => set(chunk.frames[0].rows[0][0], [1])],
  ['单位回放数据无效', (_, chunk) => set(chunk.frames[0].rows[0][0], [0, null])],
  ['地图数据无效', (_, chunk) => set(chunk.frames[0].shell, { mapId: 'toString' })],
  ['战局设施缺失', (_, chunk) => set(chunk.frames[0].shell, { research: null })],
  ['战局设施缺失', (_, chunk) => set(chunk.frames[0].shell, { contacts: { x: 1 } })],
  ['设施或兵团编号无效', (_, chunk) => set(chunk.frames[0].shell, { bases: [{ id: 7 }] })],
  ['镜头数据无效', (_, chunk) => set(chunk.frames[0].camera ?? {}, { zoom: 0.59 })],
  ['战局时间索引无效', (file) => set(file.meta.parts[1], { start: 1.5 })],
  ['事件数据无效', (_, chunk) => set(chunk.events[0], { id: 0.5 })],
  ['战局时长无效', (file) => set(file.meta, { duration: 1.9 })],
  ['战局时长无效', (file) => set(file.meta, { duration: 86_401 })],
])('%s', (message, damage) => {
  const file = open();
  damage(file, second(file));
  // An Error is compared by its whole message, where a plain string would also match a part of it.
  expect(() => validate(file)).toThrow(new Error(message));
});

test('values at the limits pass', () => {
  const file = open();
  // The innermost value lies at depth 24, and 39 references come to about 39 million values, which
  // leaves room for the rest of the file.
  Object.assign(file, { deep: nested(23), many: Array(39).fill(MILLION), value: 1e13 });
  Object.assign(file.meta, { duration: 86_400, player: 'x'.repeat(2000) });
  expect(validate(file).meta).toEqual(file.meta);
});

function nested(levels: number): unknown {
  return levels === 0 ? 1 : [nested(levels - 1)];
}
