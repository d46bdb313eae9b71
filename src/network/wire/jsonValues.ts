import { setOwnEntry } from '../../rules/outsideRecord';
/** Of packets only a few members are known here; the others are compared, copied and carried as they are. */
export type JsonRecord = Record<string, unknown>;

/** A deep copy as text would carry it: without absent members, and with null for numbers that are not finite. */
export function copy(value: unknown): unknown {
  if (typeof value === 'number') return Number.isFinite(value) ? value + 0 : null;
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map(copyItem);
  const record: JsonRecord = {};
  for (const name of Object.keys(value)) {
    const member = (value as JsonRecord)[name];
    if (member !== undefined) put(record, name, copy(member));
  }
  return record;
}

function copyItem(item: unknown): unknown {
  return item === undefined ? null : copy(item);
}

/** Parsed text may hold `__proto__` as an ordinary member; assigned, it would replace the record's prototype. */
export function put(record: JsonRecord, name: string, value: unknown): void {
  if (name === '__proto__') setOwnEntry(record, name, value);
  else record[name] = value;
}

/**
 * Whether two values have the same text. Texts aren't made for it: most values are equal, and those that aren't differ
 * early. The order of members counts.
 */
export function equal(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) {
    return isWrittenNull(a) && isWrittenNull(b);
  }
  if (Array.isArray(a)) return Array.isArray(b) && equalLists(a, b);
  return !Array.isArray(b) && equalRecords(a as JsonRecord, b as JsonRecord);
}

function isWrittenNull(value: unknown): boolean {
  return value === null || value === undefined || (typeof value === 'number' && !Number.isFinite(value));
}

function equalLists(a: readonly unknown[], b: readonly unknown[]): boolean {
  if (a.length !== b.length) return false;
  for (let i = 0; i < a.length; i++) if (!equal(a[i], b[i])) return false;
  return true;
}

/** Nearly all have the same members in the same places; a loop over the names of both takes more than twice as long. */
function equalRecords(a: JsonRecord, b: JsonRecord): boolean {
  const names = Object.keys(b);
  let next = 0;
  for (const name in a) {
    if (names[next++] !== name) return equalMembers(a, b);
    const value = a[name];
    const other = b[name];
    if (value === other) continue;
    if (value === undefined || other === undefined) return equalMembers(a, b);
    if (!equal(value, other)) return false;
  }
  return next === names.length || equalMembers(a, b);
}

/** Passes over members without a value. */
function equalMembers(a: JsonRecord, b: JsonRecord): boolean {
  const names = Object.keys(a).filter((name) => a[name] !== undefined);
  const others = Object.keys(b).filter((name) => b[name] !== undefined);
  return (
    names.length === others.length && names.every((name, i) => name === others[i] && equal(a[name], b[name]))
  );
}
