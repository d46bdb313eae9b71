import { utf8Into } from './wireText';

// Ten times a second each player gets up to half a megabyte. A text that long takes ten times as long to put together
// as to write piece by piece, and all of it would be garbage. So messages are written into the same memory, one after
// the other, and leave as a copy.

/** Where the text of a message begins: behind its form and the length of that text. */
export const TEXT = 8;

let page = new Uint8Array(2 ** 18);
let end = TEXT;

/** Begins a message; only one can be open. */
export function openMessage(): void {
  end = TEXT;
}

export function writeText(text: string): void {
  let { read, written } = utf8Into(text, page.subarray(end));
  end += written;
  while (read < text.length) {
    reserve(page.length + 1);
    const rest = utf8Into(text.slice(read), page.subarray(end));
    read += rest.read;
    end += rest.written;
  }
}

/** The finished message: its form, the length of the text, the text, and `body`. */
export function sealMessage(magic: number, body: Uint8Array): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(end + body.length);
  bytes.set(page.subarray(TEXT, end), TEXT);
  bytes.set(body, end);
  const view = new DataView(bytes.buffer);
  view.setUint32(0, magic);
  view.setUint32(4, end - TEXT, true);
  return bytes;
}

/** The list that was written last. Each item begins with its comma. */
const last = { items: [] as readonly unknown[], starts: [0], bytes: new Uint8Array(0) };

const BRACKET = '['.charCodeAt(0);

/** A long list in which nearly all items were in the last one too, as the same records and in the same order. */
export function writeList(items: readonly unknown[]): void {
  const begin = end;
  const starts = [0];
  let next = 0;
  for (let i = 0; i < items.length; ) {
    const known = last.items.indexOf(items[i], next);
    if (known < 0) {
      writeText(`,${JSON.stringify(items[i] ?? null)}`);
      starts.push(end - begin);
      i++;
      continue;
    }
    const from = last.starts[known];
    const moved = end - begin - from;
    next = known;
    while (i < items.length && next < last.items.length && items[i] === last.items[next]) {
      starts.push(last.starts[++next] + moved);
      i++;
    }
    writeBytes(last.bytes.subarray(from, last.starts[next]));
  }
  if (last.bytes.length < end - begin) last.bytes = new Uint8Array(2 * (end - begin));
  last.bytes.set(page.subarray(begin, end));
  last.items = items;
  last.starts = starts;
  if (end === begin) writeText('[');
  else page[begin] = BRACKET;
  writeText(']');
}

function writeBytes(bytes: Uint8Array): void {
  reserve(end + bytes.length);
  page.set(bytes, end);
  end += bytes.length;
}

function reserve(size: number): void {
  if (size <= page.length) return;
  const larger = new Uint8Array(2 * size);
  larger.set(page);
  page = larger;
}
