/*
 * Lays the differences in a compact frame over the frame before it and gives back a whole one.
 * Top-level fields are applied first, then the display, then each collection, because a collection
 * is put into the new frame or the new display and needs its owner to exist. Lists are indexed by
 * id, altered and set in order again. A delta that is malformed or doesn't fit its base throws, so
 * no half-built frame is returned.
 */
import { isRecord } from '../../rules/outsideRecord';
import { COLLECTIONS, idOf, indexById } from './compactFrame';
import { type JsonRecord, put } from './jsonValues';

/**
 * The frame for which a compact one stands. What has not changed is shared with the frame before, and neither is
 * written to.
 */
export function rebuild(base: JsonRecord, compact: JsonRecord): JsonRecord {
  const { sequence, fields, display, collections } = compact;
  const frame = changed(base, fields);
  const frameDisplay = changed(recordOf(frame.display ?? {}), display);
  frame.display = frameDisplay;
  for (const [path, delta] of Object.entries(recordOf(collections))) {
    const collection = COLLECTIONS.find((one) => one.path === path);
    if (!collection) throw new Error('Unknown wire collection');
    const { name, ofDisplay } = collection;
    const owner = ofDisplay ? frameDisplay : frame;
    owner[name] = changedList(owner[name], recordOf(delta));
  }
  // Checked last, since type and sequence may themselves come from `fields`: base 7 with a compact
  // frame 8 passes only if the fields set the sequence to 8.
  if (frame.type !== 'battle.frame' || frame.sequence !== sequence) throw new Error('Invalid wire frame');
  return frame;
}

const UNSAFE: ReadonlySet<string> = new Set(['__proto__', 'constructor', 'prototype']);

function changed(record: JsonRecord, delta: unknown): JsonRecord {
  const { set, remove } = recordOf(delta);
  const removed = listOf(remove);
  const next = removed.length === 0 ? { ...record } : without(record, new Set(removed));
  for (const [name, value] of Object.entries(recordOf(set))) {
    // Assigned below, `__proto__` would change the prototype of `next` instead of adding a member.
    if (UNSAFE.has(name)) throw new Error('Unsafe wire key');
    next[name] = value;
  }
  return next;
}

/** Built anew: a record from which members were deleted is read much more slowly. */
function without(record: JsonRecord, removed: ReadonlySet<unknown>): JsonRecord {
  const rest: JsonRecord = {};
  for (const name of Object.keys(record)) if (!removed.has(name)) put(rest, name, record[name]);
  return rest;
}

function changedList(old: unknown, { add, patch, remove, order }: JsonRecord): JsonRecord[] {
  const items = indexById(old);
  if (!items) throw new Error('Invalid wire collection base');
  // Taken before anything is removed, so it only fits if the ids stay the same. From a, b, c,
  // removing b without an `order` leaves two items for three names, and `inOrder` throws.
  const formerOrder = [...items.keys()];
  for (const id of listOf(remove)) items.delete(String(id));
  for (const item of listOf(add)) {
    const id = idOf(item);
    if (id === null) throw malformed();
    if (items.has(id)) throw new Error('Duplicate wire actor');
    items.set(id, item as JsonRecord);
  }
  for (const entry of listOf(patch)) {
    // Both parts must be there even when empty, as `changed` throws at an absent one.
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

export function recordOf(value: unknown): JsonRecord {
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
