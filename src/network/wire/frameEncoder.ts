import { isRecord } from '../../rules/outsideRecord';
import { Attached } from './attached';
import {
  COLLECTIONS,
  type CompactFrame,
  type FieldDelta,
  indexById,
  type ListDelta,
  TRANSIENT,
} from './compactFrame';
import { equal, type JsonRecord, put } from './jsonValues';
import { sharedText } from './sharedText';

/** One for each receiver, who must get everything that it lets through, in this order. */
export interface FrameEncoder {
  encode<Packet extends { type: string }>(packet: Packet): Packet | CompactFrame;
  reset(): void;
}

/**
 * Frames after the first leave as what has changed since the one before. That one is kept and not copied: nobody may
 * write to a frame, or to anything in it, once it was sent.
 */
export function createEncoder(): FrameEncoder {
  let last: JsonRecord | null = null;
  return {
    encode(packet) {
      if (packet.type === 'battle.snapshot') last = null;
      if (packet.type !== 'battle.frame') return packet;
      const frame = packet as unknown as JsonRecord;
      const compact = last && compare(last, frame);
      last = lasting(frame);
      return compact ?? packet;
    },
    reset() {
      last = null;
    },
  };
}

/** Without what tells of this frame alone: the next one has to bring all of that. */
function lasting(frame: JsonRecord): JsonRecord {
  const kept = { ...frame };
  for (const name of TRANSIENT) kept[name] = undefined;
  return kept;
}

const OWN_PARTS: ReadonlySet<string> = new Set([...namesOf(false), 'display']);
const DISPLAY_COLLECTIONS: ReadonlySet<string> = new Set(namesOf(true));
const NO_DISPLAY: JsonRecord = {};

function namesOf(ofDisplay: boolean): string[] {
  return COLLECTIONS.filter((one) => one.ofDisplay === ofDisplay).map(({ name }) => name);
}

function compare(last: JsonRecord, frame: JsonRecord): CompactFrame {
  const oldDisplay = displayOf(last);
  const newDisplay = displayOf(frame);
  const fields = fieldDelta(last, frame, OWN_PARTS);
  const display = fieldDelta(oldDisplay, newDisplay, DISPLAY_COLLECTIONS);
  const collections: CompactFrame['collections'] = {};
  for (const { path, name, ofDisplay } of COLLECTIONS) {
    const old = (ofDisplay ? oldDisplay : last)[name];
    const now = (ofDisplay ? newDisplay : frame)[name];
    if (now === old) continue;
    const whole = ofDisplay ? display : fields;
    if (now === undefined) {
      whole.remove.push(name);
      continue;
    }
    const { isNews, delta } = changeOf(old, now);
    if (!isNews) continue;
    if (delta) collections[path] = delta;
    else whole.set[name] = now;
  }
  return {
    type: 'battle.compact',
    base: last.sequence,
    sequence: frame.sequence,
    fields,
    display,
    collections,
  };
}

interface ListChange {
  old: unknown;
  isNews: boolean;
  /** Null when the list had better travel whole. */
  delta: ListDelta | null;
}

/** By list: players of one side are sent the same ones, one player after the other. */
const lastChanges = new Attached<object, ListChange>();

function changeOf(old: unknown, now: unknown): ListChange {
  if (typeof now !== 'object' || now === null) return { old, isNews: !equal(old, now), delta: null };
  const known = lastChanges.get(now);
  if (known !== undefined && known.old === old) return known;
  const delta = listDelta(old, now);
  const isNews = delta ? !saysNothing(delta) : old === undefined || !equal(old, now);
  const isWorthIt = isNews && delta && isShorter(delta, now as unknown[]);
  const change = { old, isNews, delta: isWorthIt ? delta : null };
  // Else each list would hold the one before, and the last one all lists of the battle.
  if (typeof old === 'object' && old !== null) lastChanges.set(old, undefined);
  lastChanges.set(now, change);
  return change;
}

function displayOf({ display }: JsonRecord): JsonRecord {
  return isRecord(display) ? display : NO_DISPLAY;
}

function saysNothing({ add, patch, remove, order }: ListDelta): boolean {
  return add.length + patch.length + remove.length === 0 && order === undefined;
}

/** Whether its text is, which most of the time travels then. Nearly always the names in the list take more already. */
function isShorter(delta: ListDelta, whole: readonly unknown[]): boolean {
  const { length } = sharedText(delta);
  let least = 0;
  for (const item of whole) {
    least += leastLength(item as JsonRecord);
    if (least > length) return true;
  }
  return sharedText(whole).length > length;
}

/** No text of the record is shorter: each member has a name in quotes, a colon, a value and a comma. */
function leastLength(record: JsonRecord): number {
  let length = 0;
  for (const name in record) if (record[name] !== undefined) length += name.length + 5;
  return length;
}

function fieldDelta(old: JsonRecord, now: JsonRecord, skipped?: ReadonlySet<string>): FieldDelta {
  return changesOf(old, now, skipped) ?? { set: {}, remove: [] };
}

/** Null when there are none. The order of members doesn't count: the receiver keeps his own. */
function changesOf(old: JsonRecord, now: JsonRecord, skipped?: ReadonlySet<string>): FieldDelta | null {
  let delta: FieldDelta | null = null;
  let kept = 0;
  for (const name in now) {
    const value = now[name];
    if (value === undefined) continue;
    const before = old[name];
    if (before !== undefined) kept++;
    if (value === before || skipped?.has(name)) continue;
    if (before !== undefined && equal(before, value)) continue;
    delta ??= { set: {}, remove: [] };
    put(delta.set, name, value);
  }
  if (kept === Object.keys(old).length) return delta;
  for (const name in old) {
    if (old[name] === undefined || now[name] !== undefined || skipped?.has(name)) continue;
    delta ??= { set: {}, remove: [] };
    delta.remove.push(name);
  }
  return delta;
}

/** Null when the lists can only be told whole. */
function listDelta(old: unknown, now: unknown): ListDelta | null {
  const before = indexOf(old);
  const after = before && indexOf(now);
  if (!after) return null;
  const delta: ListDelta = { add: [], patch: [], remove: [] };
  after.forEach((item, id) => {
    const known = before.get(id);
    if (known === item) return;
    const changes = known && changesOf(known, item);
    if (!known) delta.add.push(item);
    else if (changes) delta.patch.push([id, changes.set, changes.remove]);
  });
  before.forEach((_, id) => {
    if (!after.has(id)) delta.remove.push(id);
  });
  const order = (now as JsonRecord[]).map(({ id }) => id);
  if (!isOrderOf(old as JsonRecord[], order)) delta.order = order;
  return delta;
}

function isOrderOf(list: readonly JsonRecord[], ids: readonly unknown[]): boolean {
  return list.length === ids.length && ids.every((id, i) => id === list[i].id);
}

/** Each list is compared twice: with the one before, and with the next. */
const indices = new Attached<object, ReadonlyMap<string, JsonRecord> | null>();

function indexOf(list: unknown): ReadonlyMap<string, JsonRecord> | null {
  if (!Array.isArray(list)) return null;
  let index = indices.get(list);
  if (index === undefined) {
    index = indexById(list);
    indices.set(list, index);
  }
  return index;
}
