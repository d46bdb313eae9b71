import { openMessage, sealMessage, TEXT, writeText } from './openMessage';
import { textOf } from './wireText';

// Binary messages begin alike: four bytes that name their form, the length of a text, and the text.

export function seal(magic: number, header: string, body: Uint8Array): Uint8Array<ArrayBuffer> {
  openMessage();
  writeText(header);
  return sealMessage(magic, body);
}

/** Reads a message from front to back. */
export interface Cursor {
  view: DataView;
  at: number;
}

export function open(bytes: ArrayBuffer | Uint8Array): Cursor {
  const view = ArrayBuffer.isView(bytes)
    ? new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
    : new DataView(bytes);
  return { view, at: 0 };
}

/** What form a message has; null when it is too short for any. */
export function magicOf({ view }: Cursor): number | null {
  return view.byteLength < TEXT ? null : view.getUint32(0);
}

/** The parsed text, behind which the cursor then stands. */
export function readHeader(cursor: Cursor, truncated: string): unknown[] {
  const { view } = cursor;
  const length = view.getUint32(4, true);
  if (length > view.byteLength - TEXT) throw new Error(truncated);
  cursor.at = TEXT + length;
  const header: unknown = JSON.parse(textOf(new Uint8Array(view.buffer, view.byteOffset + TEXT, length)));
  return Array.isArray(header) ? header : [];
}

/** Where the next `size` bytes begin; the cursor then stands behind them. */
export function take(cursor: Cursor, size: number, truncated: string): number {
  const { at, view } = cursor;
  if (size > view.byteLength - at) throw new Error(truncated);
  cursor.at = at + size;
  return at;
}
