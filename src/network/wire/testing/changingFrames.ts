/*
 * Makes a repeatable run of random frames: the same seed draws the same chances in the same order.
 * Each frame starts as a shallow copy of the one before, then some collections and fields change,
 * so neighbours share most records. Odd values and broken lists are mixed in on purpose.
 */
import type { Packet } from '../../../records/orderPackets';
import { seededRandom } from '../../../rules/seededRandom';
import { COLLECTIONS, TRANSIENT } from '../compactFrame';
import { type JsonRecord, put } from '../jsonValues';

export type Chance = () => number;

/** Frames in which anything that packets may hold comes, changes and goes. */
export function* changingFrames(seed: number, count: number): Generator<Packet> {
  const next = seededRandom(seed);
  let frame: Packet = { type: 'battle.frame', sequence: 0, display: {} };
  for (let sequence = 1; sequence <= count; sequence++) {
    // The display is copied too, because it is written to below and the last frame has already
    // been handed out.
    frame = { ...frame, sequence, display: { ...(frame.display as JsonRecord) } };
    for (const name of TRANSIENT) frame[name] = [anything(next, 2)];
    for (const { name, ofDisplay } of COLLECTIONS) {
      const owner = ofDisplay ? (frame.display as JsonRecord) : frame;
      if (next() < 0.5) owner[name] = changedList(owner[name], next);
    }
    for (const owner of [frame, frame.display as JsonRecord]) {
      if (next() < 0.5) owner[pick(['phase', 'elapsed', 'result'], next)] = anything(next, 3);
    }
    yield frame;
  }
}

function changedList(old: unknown, next: Chance): unknown {
  if (next() < 0.05) return anything(next, 2);
  const items = Array.isArray(old) ? [...old] : [];
  // `splice` cuts off the fraction: 3 items and a chance of 0.9 give 2.7, so the item at 2 goes.
  // An empty list stays empty.
  if (next() < 0.5) items.splice(items.length * next(), 1);
  if (next() < 0.6) items.splice(items.length * next(), 0, newItem(next));
  if (next() < 0.1) items.reverse();
  return items.map((item) =>
    next() < 0.3 ? { ...item, [pick(['x', 'y'], next)]: anything(next, 1) } : item,
  );
}

/** Now and then two share an id, or have none. */
function newItem(next: Chance): JsonRecord {
  const number = Math.floor(next() * 200);
  return { id: pick([number, `a${number}`, next() < 0.1 ? null : `b${number}`], next), x: next(), y: next() };
}

function anything(next: Chance, depth: number): unknown {
  if (depth > 0 && next() < 0.5) {
    if (next() < 0.5) return [anything(next, depth - 1), anything(next, depth - 1)];
    const record: JsonRecord = {};
    for (const name of ['x', 'id', '__proto__', 'constructor']) {
      if (next() < 0.5) put(record, name, anything(next, depth - 1));
    }
    return record;
  }
  // JSON writes NaN as null and -0 as 0, and leaves out undefined members.
  return pick([next(), 17, '17', true, null, undefined, Number.NaN, -0, 'text 文字'], next);
}

/**
 * `next` must stay below 1, or the index falls behind the last item.
 */
export function pick<Item>(items: readonly Item[], next: Chance): Item {
  return items[Math.floor(next() * items.length)];
}
