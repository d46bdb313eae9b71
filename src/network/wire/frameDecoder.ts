import { COLLECTIONS, idOf, indexById, remember, TRANSIENT } from './compactFrame';
import { copy, isRecord, type JsonRecord, put } from './jsonValues';

/** One for each connection: compact frames build on what came before. */
export interface FrameDecoder {
  /** Throws at whatever doesn't fit; then the battle has to be fetched anew. */
  decode<Packet extends { type: string }>(packet: Packet): Packet;
  reset(): void;
}

export function createDecoder(): FrameDecoder {
  let last: JsonRecord | null = null;
  return {
    decode(packet) {
      const received = packet as unknown as JsonRecord;
      if (packet.type === 'battle.snapshot') last = null;
      if (packet.type === 'battle.frame') last = remember(received);
      if (packet.type !== 'battle.compact') return packet;
      const base = baseOf(received, last);
      // Whatever is refused from here on leaves a gap that only a whole frame closes.
      last = null;
      const frame = rebuild(base, received);
      last = frame;
      return delivered(frame) as typeof packet;
    },
    reset() {
      last = null;
    },
  };
}

function baseOf({ base, fields }: JsonRecord, last: JsonRecord | null): JsonRecord {
  if (!last || last.sequence !== base) throw new Error('Missing battle frame base');
  const set = recordOf(recordOf(fields).set);
  if (TRANSIENT.some((name) => set[name] === undefined)) throw new Error('Missing transient battle fields');
  return last;
}

/** Changes nothing that was received or delivered before. */
function rebuild(base: JsonRecord, { sequence, fields, display, collections }: JsonRecord): JsonRecord {
  const frame = changed(base, fields);
  frame.display = changed(recordOf(frame.display ?? {}), display);
  for (const [path, delta] of Object.entries(recordOf(collections))) {
    const collection = COLLECTIONS.find((one) => one.path === path);
    if (!collection) throw new Error('Unknown wire collection');
    const owner = collection.ofDisplay ? recordOf(frame.display) : frame;
    owner[collection.name] = changedList(owner[collection.name], recordOf(delta));
  }
  if (frame.type !== 'battle.frame' || frame.sequence !== sequence) throw new Error('Invalid wire frame');
  return frame;
}

const UNSAFE = new Set(['__proto__', 'constructor', 'prototype']);

function changed(record: JsonRecord, delta: unknown): JsonRecord {
  const { set, remove } = recordOf(delta);
  const removed = new Set(listOf(remove));
  const next: JsonRecord = {};
  for (const name of Object.keys(record)) if (!removed.has(name)) put(next, name, record[name]);
  for (const [name, value] of Object.entries(recordOf(set))) {
    if (UNSAFE.has(name)) throw new Error('Unsafe wire key');
    next[name] = value;
  }
  return next;
}

function changedList(old: unknown, { add, patch, remove, order }: JsonRecord): JsonRecord[] {
  const items = indexById(old);
  if (!items) throw new Error('Invalid wire collection base');
  const formerOrder = [...items.keys()];
  for (const id of listOf(remove)) items.delete(String(id));
  for (const item of listOf(add)) {
    const id = idOf(item);
    if (id === null) throw malformed();
    if (items.has(id)) throw new Error('Duplicate wire actor');
    items.set(id, item as JsonRecord);
  }
  for (const entry of listOf(patch)) {
    const [id, set, removed] = listOf(entry);
    const item = items.get(String(id));
    if (!item) throw new Error('Missing wire actor');
    items.set(String(id), changed(item, { set, remove: removed }));
  }
  return inOrder(items, order === undefined ? formerOrder : listOf(order));
}

function inOrder(items: Map<string, JsonRecord>, order: readonly unknown[]): JsonRecord[] {
  if (order.length !== items.size) throw new Error('Invalid wire order');
  return order.map((id) => {
    const item = items.get(String(id));
    // Taken out, so that nobody can be named twice.
    if (!item || !items.delete(String(id))) throw new Error('Invalid wire actor order');
    return item;
  });
}

/** The receiver may do with it as he likes: later frames build on the other copy. */
function delivered(frame: JsonRecord): JsonRecord {
  const own: JsonRecord = {};
  for (const [name, value] of Object.entries(frame)) put(own, name, isTransient(name) ? value : copy(value));
  return own;
}

function isTransient(name: string): boolean {
  return (TRANSIENT as readonly string[]).includes(name);
}

function recordOf(value: unknown): JsonRecord {
  if (!isRecord(value)) throw malformed();
  return value;
}

function listOf(value: unknown): readonly unknown[] {
  if (!Array.isArray(value)) throw malformed();
  return value;
}

function malformed(): Error {
  return new Error('Malformed battle frame');
}
