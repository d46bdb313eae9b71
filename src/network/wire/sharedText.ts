import { isRecord, type JsonRecord } from './jsonValues';

// Players of one side are sent the same events, shots and changes. What they share is written for the first of them,
// and shots that fly on aren't written again for the frames to come.

/** The records that each packet has for itself. */
const OWN_RECORDS: ReadonlySet<string> = new Set(['fields', 'set', 'display', 'collections']);

const texts = new WeakMap<object, string>();

/** The text of a packet, as `JSON.stringify` writes it. What it holds may not change any more. */
export function packetText(packet: object): string {
  let text = '';
  writePacket(packet, (piece) => {
    text += piece;
  });
  return text;
}

/** The same text, piece by piece. */
export function writePacket(packet: object, write: (text: string) => void): void {
  let separator = '{';
  for (const name of Object.keys(packet)) {
    const value = (packet as JsonRecord)[name];
    if (value === undefined) continue;
    write(`${separator}${JSON.stringify(name)}:`);
    separator = ',';
    if (name === 'projectiles' && Array.isArray(value)) writeList(value, write);
    else if (OWN_RECORDS.has(name) && isRecord(value)) writePacket(value, write);
    else write(sharedText(value));
  }
  write(separator === '{' ? '{}' : '}');
}

function writeList(items: readonly unknown[], write: (text: string) => void): void {
  let separator = '[';
  for (const item of items) {
    write(separator);
    separator = ',';
    write(item === undefined ? 'null' : sharedText(item));
  }
  write(separator === '[' ? '[]' : ']');
}

/** The text of something that other packets may hold too. */
export function sharedText(value: unknown): string {
  if (typeof value !== 'object' || value === null) return JSON.stringify(value);
  let text = texts.get(value);
  if (text === undefined) {
    text = JSON.stringify(value);
    texts.set(value, text);
  }
  return text;
}
