import {
  COLLECTIONS,
  type CompactFrame,
  type FieldDelta,
  indexById,
  type ListDelta,
  remember,
} from './compactFrame';
import { equal, isRecord, type JsonRecord, put } from './jsonValues';

/** One for each receiver, who must get everything that it lets through, in this order. */
export interface FrameEncoder {
  encode<Packet extends { type: string }>(packet: Packet): Packet | CompactFrame;
  reset(): void;
}

/** Frames after the first leave as what has changed since the one before. */
export function createEncoder(): FrameEncoder {
  let last: JsonRecord | null = null;
  return {
    encode(packet) {
      if (packet.type === 'battle.snapshot') last = null;
      if (packet.type !== 'battle.frame') return packet;
      const frame = packet as unknown as JsonRecord;
      const compact = last && compare(last, frame);
      last = remember(frame);
      return compact ?? packet;
    },
    reset() {
      last = null;
    },
  };
}

const OWN_COLLECTIONS = namesOf(false);
const DISPLAY_COLLECTIONS = namesOf(true);

function namesOf(ofDisplay: boolean): ReadonlySet<string> {
  return new Set(COLLECTIONS.filter((one) => one.ofDisplay === ofDisplay).map(({ name }) => name));
}

const OWN_PARTS: ReadonlySet<string> = new Set([...OWN_COLLECTIONS, 'display']);
const NO_DISPLAY: JsonRecord = {};

function compare(last: JsonRecord, frame: JsonRecord): CompactFrame {
  const oldDisplay = displayOf(last);
  const newDisplay = displayOf(frame);
  const fields = fieldDelta(last, frame, OWN_PARTS);
  const display = fieldDelta(oldDisplay, newDisplay, DISPLAY_COLLECTIONS);
  const collections: CompactFrame['collections'] = {};
  for (const { path, name, ofDisplay } of COLLECTIONS) {
    const old = (ofDisplay ? oldDisplay : last)[name];
    const now = (ofDisplay ? newDisplay : frame)[name];
    if (old === now || (old !== undefined && now !== undefined && equal(old, now))) continue;
    const whole = ofDisplay ? display : fields;
    const delta = listDelta(old, now);
    if (now === undefined) whole.remove.push(name);
    else if (delta && isShorter(delta, now)) collections[path] = delta;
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

function displayOf({ display }: JsonRecord): JsonRecord {
  return isRecord(display) ? display : NO_DISPLAY;
}

function isShorter(delta: ListDelta, whole: unknown): boolean {
  return JSON.stringify(delta).length < JSON.stringify(whole).length;
}

function fieldDelta(old: JsonRecord, now: JsonRecord, skipped?: ReadonlySet<string>): FieldDelta {
  const set: JsonRecord = {};
  const remove: string[] = [];
  for (const name of Object.keys(now)) {
    const value = now[name];
    if (value === undefined || skipped?.has(name)) continue;
    const before = old[name];
    if (before === undefined || !equal(before, value)) put(set, name, value);
  }
  for (const name of Object.keys(old)) if (now[name] === undefined && !skipped?.has(name)) remove.push(name);
  return { set, remove };
}

/** Null when the lists can only be told whole. */
function listDelta(old: unknown, now: unknown): ListDelta | null {
  const before = indexById(old);
  const after = before && indexById(now);
  if (!after) return null;
  const delta: ListDelta = { add: [], patch: [], remove: [] };
  for (const [id, item] of after) {
    const known = before.get(id);
    if (known) patchItem(delta, id, known, item);
    else delta.add.push(item);
  }
  for (const id of before.keys()) if (!after.has(id)) delta.remove.push(id);
  const order = [...after.values()].map(({ id }) => id);
  if (
    !equal(
      [...before.values()].map(({ id }) => id),
      order,
    )
  )
    delta.order = order;
  return delta;
}

function patchItem({ patch }: ListDelta, id: string, old: JsonRecord, now: JsonRecord): void {
  const { set, remove } = fieldDelta(old, now);
  for (const _changed in set) {
    patch.push([id, set, remove]);
    return;
  }
  if (remove.length > 0) patch.push([id, set, remove]);
}
