import { isRecord } from '../../rules/outsideRecord';
import { copy, type JsonRecord } from './jsonValues';

/** The name of the form in which frames tell only what has changed since the frame before. */
export const COMPACT_PROTOCOL = 'orv.room.compact.v1';

/** What stands between two frames of one receiver. */
export interface CompactFrame {
  type: 'battle.compact';
  /** The `sequence` of the frame before. */
  base: unknown;
  sequence: unknown;
  /** Without `display` and the collections. */
  fields: FieldDelta;
  display: FieldDelta;
  /** By path. A collection that travels whole stands among the fields. */
  collections: Record<string, ListDelta>;
}

export interface FieldDelta {
  set: JsonRecord;
  remove: string[];
}

/** Ids stand here in their text form, but for `order`. */
export interface ListDelta {
  add: unknown[];
  patch: [id: string, set: JsonRecord, remove: string[]][];
  remove: string[];
  /** Only when ids have come, gone or changed places. */
  order?: unknown[];
}

/** These tell of one frame alone, and every frame has all of them. */
export const TRANSIENT = ['events', 'changed', 'patches', 'added', 'removed'] as const;

/** What the next frame is compared with, or built on. */
export function remember(frame: JsonRecord): JsonRecord {
  const kept = { ...frame };
  for (const name of TRANSIENT) kept[name] = undefined;
  return copy(kept) as JsonRecord;
}

/** A collection of the frame or of its `display`: its items are compared one by one. */
export interface Collection {
  path: string;
  name: string;
  ofDisplay: boolean;
}

export const COLLECTIONS: readonly Collection[] = [
  { path: 'projectiles', name: 'projectiles', ofDisplay: false },
  { path: 'explosions', name: 'explosions', ofDisplay: false },
  { path: 'targetBeams', name: 'targetBeams', ofDisplay: false },
  { path: 'bases', name: 'bases', ofDisplay: false },
  { path: 'display.flights', name: 'flights', ofDisplay: true },
  { path: 'display.formations', name: 'formations', ofDisplay: true },
  { path: 'display.research', name: 'research', ofDisplay: true },
];

/** The items of a list by the text of their ids; null unless all are records with ids of their own. */
export function indexById(list: unknown): Map<string, JsonRecord> | null {
  if (!Array.isArray(list)) return null;
  const items = new Map<string, JsonRecord>();
  for (const item of list) {
    const id = idOf(item);
    if (id === null || items.has(id)) return null;
    items.set(id, item);
  }
  return items;
}

export function idOf(item: unknown): string | null {
  if (!isRecord(item)) return null;
  const { id } = item;
  return typeof id === 'string' || typeof id === 'number' ? String(id) : null;
}
