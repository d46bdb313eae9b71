import { isRecord } from '../../rules/outsideRecord';
import { Attached } from './attached';
import type { JsonRecord } from './jsonValues';
import { writeList, writeText } from './openMessage';

// Players of one side are sent the same events, shots and changes. What they share is written for the first of them.

/** The records that each packet has for itself. */
const OWN_RECORDS: ReadonlySet<string> = new Set(['fields', 'set', 'display', 'collections']);

const texts = new Attached<object, string>();

/** Writes the text of a packet, as `JSON.stringify` answers it. What it holds may not change any more. */
export function writePacket(packet: object): void {
  const isWhole = (packet as JsonRecord).type === 'battle.frame';
  let separator = '{';
  for (const name of Object.keys(packet)) {
    const value = (packet as JsonRecord)[name];
    if (value === undefined) continue;
    writeText(`${separator}${JSON.stringify(name)}:`);
    separator = ',';
    // Whole frames go to the host's own page, each with all shots that are in the air.
    if (name === 'projectiles' && Array.isArray(value) && isWhole) writeList(value);
    else if (OWN_RECORDS.has(name) && isRecord(value)) writePacket(value);
    else writeText(sharedText(value));
  }
  writeText(separator === '{' ? '{}' : '}');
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
