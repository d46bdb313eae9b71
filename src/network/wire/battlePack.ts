/*
 * Turns battle packets with changed rows into bytes and back. Ids and text cells ride in a JSON
 * header beside the rest of the packet, while columns, kinds and numbers go into a compact body.
 * Writer and reader must go through rows and cells in the same order, because texts are matched to
 * their cells by order alone. Finished rows are kept on their array, so packets that share the
 * array share the work.
 */
import type { PatchRow } from '../../battle/players/frameColumns';
import type { Packet } from '../../records/orderPackets';
import { isRecord, isWhole } from '../../rules/outsideRecord';
import { Attached } from './attached';
import type { BattleFrame } from './battlePackets';
import type { CompactFrame } from './compactFrame';
import { type Cursor, readHeader, take } from './envelope';
import { openMessage, sealMessage, writeText } from './openMessage';
import { writePacket } from './sharedText';

/** "ORV" and the version. */
export const BATTLE_PACK = 0x4f525601;

/** How a cell is written: what follows its column. */
const NULL = 0;
const FLOAT = 1;
const TRUE = 2;
const FALSE = 3;
/** The next of the texts that ride in the header. */
const TEXT = 4;
const WHOLE = 5;
const NEGATIVE = 6;

/**
 * The number of cells is written as a single byte at the start of each row.
 */
const MOST_CELLS = 255;

/** Bytes for a frame whose actors have changed; a frame without such rows stays text. */
export function pack(packet: BattleFrame | CompactFrame): Uint8Array<ArrayBuffer> | string {
  const rows = packet.type === 'battle.frame' ? packet.patches : packet.fields.set.patches;
  if (!Array.isArray(rows) || rows.length === 0) return JSON.stringify(packet);
  // Comes before `openMessage`, so an invalid row throws while no message has been begun.
  const { header, body } = packedRows(rows);
  openMessage();
  writeText('[');
  writePacket(withoutRows(packet));
  // `header` starts with a comma and brings the closing bracket, which completes the JSON array
  // opened above: packet, ids, texts.
  writeText(header);
  return sealMessage(BATTLE_PACK, body);
}

/** Rows as they travel: behind the text of the packet, and behind all texts. */
interface PackedRows {
  header: string;
  body: Uint8Array;
}

/** Players of one side are sent the same rows. */
const packed = new Attached<readonly PatchRow[], PackedRows>();

function packedRows(rows: readonly PatchRow[]): PackedRows {
  // Found by the identity of the array, not by its content. Rows must not be changed after their
  // first packing, or the old bytes would be sent again.
  let known = packed.get(rows);
  if (!known) {
    const texts: string[] = [];
    const body = writeRows(rows, texts);
    const ids = rows.map(([id]) => id);
    known = { header: `,${JSON.stringify(ids)},${JSON.stringify(texts)}]`, body };
    packed.set(rows, known);
  }
  return known;
}

/** Members without a value are left out of a text. */
function withoutRows(packet: BattleFrame | CompactFrame): object {
  // A copy, since the caller's packet must keep its rows: they are also what the packed form is
  // attached to.
  if (packet.type === 'battle.frame') return { ...packet, patches: undefined };
  const { set, remove } = packet.fields;
  return { ...packet, fields: { set: { ...set, patches: undefined }, remove } };
}

function writeRows(rows: readonly PatchRow[], texts: string[]): Uint8Array {
  let size = 0;
  for (const { length } of rows) {
    // An id and up to 255 pairs make an odd length of at most 511.
    if (length % 2 !== 1 || length > 1 + 2 * MOST_CELLS) throw new Error('Invalid patch row');
    // The largest cell takes 10 bytes: column, kind and a float of 8. That is 5 for each entry
    // after the id, plus 1 byte for the count. `['a', 1, 300, 33, 'f']` reserves 21 bytes and uses
    // 7.
    size += 1 + 5 * (length - 1);
  }
  const view = new DataView(new ArrayBuffer(size));
  let at = 0;
  for (const row of rows) {
    view.setUint8(at++, (row.length - 1) / 2);
    for (let i = 1; i < row.length; i += 2) {
      const column = row[i];
      if (!isWhole(column, 1, 255)) throw new Error('Invalid patch column');
      view.setUint8(at, column);
      at = writeValue(view, at + 1, row[i + 1], texts);
    }
  }
  // Cuts off the reserve that smaller cells left over, without copying the bytes.
  return new Uint8Array(view.buffer, 0, at);
}

/** Answers where the next cell begins. */
function writeValue(view: DataView, at: number, value: unknown, texts: string[]): number {
  if (typeof value === 'number' && Number.isFinite(value)) return writeNumber(view, at, value);
  // Only the kind goes into the body; the reader takes the next unread text whenever it meets that
  // kind.
  if (typeof value === 'string') texts.push(value);
  view.setUint8(at, tagOf(value));
  return at + 1;
}

function writeNumber(view: DataView, at: number, value: number): number {
  // Whole numbers from -32768 to 65535 fit two bytes; everything else, such as 65536 or 0.1, needs
  // the float.
  if (!Number.isInteger(value) || value < -0x8000 || value > 0xffff) {
    view.setUint8(at, FLOAT);
    view.setFloat64(at + 1, value, true);
    return at + 9;
  }
  view.setUint8(at, value < 0 ? NEGATIVE : WHOLE);
  // A negative number is stored as its 16-bit two's complement: -1 and 65535 both give `ff ff`,
  // and only the kind written before tells them apart.
  view.setUint16(at + 1, value, true);
  return at + 3;
}

function tagOf(value: unknown): number {
  if (value === true) return TRUE;
  if (value === false) return FALSE;
  if (typeof value === 'string') return TEXT;
  // A number that gets here is NaN or infinite, as `writeValue` has dealt with the finite ones; it
  // travels as `null`.
  if (value === null || value === undefined || typeof value === 'number') return NULL;
  throw new Error('Unsupported patch value');
}

export function unpackBattle(cursor: Cursor): Packet {
  const [packet, ids, texts] = readHeader(cursor, 'Truncated battle header');
  if (!Array.isArray(ids) || !ids.every(isId) || !Array.isArray(texts)) {
    throw new Error('Invalid binary battle rows');
  }
  // One iterator for all rows, so each text is handed out once and the next row goes on where the
  // last one stopped.
  const unread = texts.values();
  const rows = ids.map((id) => readRow(cursor, id, unread));
  // Both supplies must be used up exactly: bytes left in the body or texts left in the header mean
  // that the two do not belong together.
  if (cursor.at !== cursor.view.byteLength || !unread.next().done) {
    throw new Error('Invalid binary battle length');
  }
  return withRows(packet, rows);
}

function isId(id: unknown): boolean {
  return typeof id === 'string' || typeof id === 'number';
}

const SHORT = 'Truncated binary battle row';

function readRow(cursor: Cursor, id: unknown, texts: Iterator<unknown>): unknown[] {
  const { view } = cursor;
  const row = [id];
  for (let cells = view.getUint8(take(cursor, 1, SHORT)); cells > 0; cells--) {
    // Column and kind are claimed together, so a cell cut between them is refused before either is
    // read.
    const at = take(cursor, 2, SHORT);
    const column = view.getUint8(at);
    if (column === 0) throw new Error('Invalid binary battle column');
    row.push(column, readValue(cursor, view.getUint8(at + 1), texts));
  }
  return row;
}

function readValue(cursor: Cursor, tag: number, texts: Iterator<unknown>): unknown {
  const { view } = cursor;
  switch (tag) {
    case NULL:
      return null;
    case FLOAT:
      return finite(view.getFloat64(take(cursor, 8, SHORT), true));
    case TRUE:
      return true;
    case FALSE:
      return false;
    case TEXT:
      return nextText(texts);
    case WHOLE:
      return view.getUint16(take(cursor, 2, SHORT), true);
    case NEGATIVE:
      return view.getInt16(take(cursor, 2, SHORT), true);
    default:
      throw new Error('Invalid binary battle value');
  }
}

function finite(value: number): number {
  if (!Number.isFinite(value)) throw new Error('Non-finite binary battle value');
  return value;
}

function nextText(texts: Iterator<unknown>): string {
  const { value } = texts.next();
  // An exhausted iterator gives `undefined`, so this one test covers both a missing text and an
  // entry of another type.
  if (typeof value !== 'string') throw new Error('Missing battle string');
  return value;
}

function withRows(packet: unknown, patches: unknown[]): Packet {
  if (isRecord(packet)) {
    const { type, fields } = packet;
    // `patches` comes last and so wins over a member of that name in the header.
    if (type === 'battle.frame') return { ...packet, type, patches };
    if (type === 'battle.compact' && isRecord(fields) && isRecord(fields.set)) {
      return { ...packet, type, fields: { ...fields, set: { ...fields.set, patches } } };
    }
  }
  throw new Error('Invalid binary battle packet');
}
