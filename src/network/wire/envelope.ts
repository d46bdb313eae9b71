import { textOf, utf8Into } from './wireText';

// Binary messages begin alike: four bytes that name their form, the length of a text, and the text.
const TEXT = 8;

export function seal(magic: number, header: string, body: Uint8Array): Uint8Array<ArrayBuffer> {
  const message = openMessage();
  message.writeText(header);
  return message.seal(magic, body);
}

/** A message of which the text is written piece by piece. Only one can be open. */
export interface OpenMessage {
  writeText(text: string): void;
  seal(magic: number, body: Uint8Array): Uint8Array<ArrayBuffer>;
}

// Ten times a second each player gets up to half a megabyte. Joined first, such texts take ten times as long to write.
let page = new Uint8Array(2 ** 18);
let end = TEXT;

export function openMessage(): OpenMessage {
  end = TEXT;
  return MESSAGE;
}

const MESSAGE: OpenMessage = {
  writeText(text) {
    let { read, written } = utf8Into(text, page.subarray(end));
    end += written;
    while (read < text.length) {
      grow();
      const rest = utf8Into(text.slice(read), page.subarray(end));
      read += rest.read;
      end += rest.written;
    }
  },
  seal(magic, body) {
    const bytes = new Uint8Array(end + body.length);
    bytes.set(page.subarray(TEXT, end), TEXT);
    bytes.set(body, end);
    const view = new DataView(bytes.buffer);
    view.setUint32(0, magic);
    view.setUint32(4, end - TEXT, true);
    return bytes;
  },
};

function grow(): void {
  const larger = new Uint8Array(2 * page.length);
  larger.set(page);
  page = larger;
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
