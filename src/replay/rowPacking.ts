import { isWhole } from '../rules/outsideRecord';
import {
  type ActorRow,
  GROUPS,
  MAX_FRAMES,
  MAX_ROWS,
  type PackedActorRow,
  type RecordingChunk,
  type RecordingFrame,
  ROW_LENGTH,
} from './recordingTypes';

/** One bit for each column after the definition's index. */
const MASK_LIMIT = 2 ** (ROW_LENGTH - 1);

/** The last row of each definition within a chunk. */
type LastRows = Map<number, ActorRow>;

const NO_ROW: ActorRow = Array(ROW_LENGTH).fill(null);

/** Keeps of every row only what has changed since the actor's last one. */
export function packChunk(chunk: RecordingChunk): RecordingChunk {
  if (chunk.encoding) return chunk;
  const last: LastRows = new Map();
  const frames = chunk.frames.map((frame) => ({
    ...frame,
    rows: frame.rows.map((group) => group.map((row) => packRow(row, last))),
  }));
  return { ...chunk, encoding: 'delta-v1', frames };
}

function packRow(row: ActorRow, last: LastRows): PackedActorRow {
  const index = row[0] as number;
  const before = last.get(index) ?? NO_ROW;
  last.set(index, row);
  const packed = [index, 0];
  let mask = 0;
  for (let column = 1; column < ROW_LENGTH; column++) {
    const value = row[column];
    if (value === before[column] || isSameRecord(value, before[column])) continue;
    mask |= 1 << (column - 1);
    packed.push(value as number);
  }
  packed[1] = mask;
  return packed;
}

function isSameRecord(value: unknown, before: unknown): boolean {
  return typeof value === 'object' && JSON.stringify(value) === JSON.stringify(before);
}

export function unpackChunk(chunk: RecordingChunk): RecordingChunk {
  if (!chunk?.encoding) return chunk;
  validateChunkEncoding(chunk);
  const last: LastRows = new Map();
  return plainChunk(
    chunk,
    chunk.frames.map((frame) => unpackFrame(frame, last)),
  );
}

/** The chunk with its frames unpacked, for those who unpack them one by one. */
export function plainChunk({ encoding, ...chunk }: RecordingChunk, frames: RecordingFrame[]): RecordingChunk {
  return { ...chunk, frames };
}

export function validateChunkEncoding({ encoding, frames }: RecordingChunk): void {
  if (encoding !== 'delta-v1' || !Array.isArray(frames) || frames.length > MAX_FRAMES) {
    throw new Error('战局编码无效');
  }
}

/** `last` is shared by the frames of a chunk, which are unpacked in order. */
export function unpackFrame(frame: RecordingFrame, last: LastRows): RecordingFrame {
  const groups: unknown = frame?.rows;
  if (!Array.isArray(groups) || groups.length !== GROUPS.length) throw new Error('战局单位分组无效');
  const rows = groups.map((group: unknown) => {
    if (!Array.isArray(group) || group.length > MAX_ROWS) throw new Error('战局单位数量无效');
    return group.map((packed) => unpackRow(packed, last));
  });
  return { ...frame, rows };
}

function unpackRow(packed: unknown, last: LastRows): ActorRow {
  if (!isPackedRow(packed)) throw new Error('战局增量无效');
  const [index, mask] = packed;
  const before = last.get(index) ?? NO_ROW;
  // Somebody who rests shares one row, which nobody writes to.
  if (mask === 0 && packed.length === 2 && before !== NO_ROW) return before;
  const row = before.slice();
  row[0] = index;
  let next = 2;
  for (let column = 1; column < ROW_LENGTH; column++) {
    if (mask & (1 << (column - 1))) row[column] = packed[next++];
  }
  if (next !== packed.length) throw new Error('战局增量长度无效');
  last.set(index, row);
  return row;
}

function isPackedRow(packed: unknown): packed is [index: number, mask: number, ...values: unknown[]] {
  if (!Array.isArray(packed) || !Number.isInteger(packed[0])) return false;
  return isWhole(packed[1], 0, MASK_LIMIT - 1);
}
