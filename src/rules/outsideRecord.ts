/** A record from outside: any field may be missing or of another kind. */
export type Fields = Readonly<Record<string, unknown>>;

const LAST_DATE = 8_640_000_000_000_000;
const none: Fields = Object.freeze({});

/** The fields of a value from storage, a peer or a caller; none when it holds no record. */
export function fieldsOf(value: unknown): Fields {
  return typeof value === 'object' && value !== null ? (value as Fields) : none;
}

/** With named fields, which a list has not. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

export function recordOf(value: unknown): Fields | null {
  return isRecord(value) ? value : null;
}

export function listOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [];
}

/** Neither infinite nor NaN. */
export function isNumber(value: unknown): value is number {
  return Number.isFinite(value);
}

/** A number from 0 to another one: a place on a map of that size. */
export function isUpTo(value: unknown, most: number): value is number {
  return isNumber(value) && value >= 0 && value <= most;
}

/** A whole number between two others, and held exactly. */
export function isWhole(value: unknown, least: number, most = Number.MAX_SAFE_INTEGER): value is number {
  return Number.isInteger(value) && (value as number) >= least && (value as number) <= most;
}

export function isCount(value: unknown): value is number {
  return isWhole(value, 0);
}

export function countOf(value: unknown): number {
  return isCount(value) ? value : 0;
}

/** Milliseconds since the epoch that make a date. */
export function isDateStamp(value: unknown): value is number {
  return isCount(value) && value <= LAST_DATE;
}

/** Reads an entry by a name from outside: "constructor" must not find what every record inherits. */
export function ownEntry<Value>(
  record: Readonly<Record<string, Value>> | null | undefined,
  name: string,
): Value | undefined {
  return record && Object.hasOwn(record, name) ? record[name] : undefined;
}

/** Writes an entry under any name; assigning "__proto__" would exchange what the record inherits. */
export function setOwnEntry<Value>(record: Record<string, Value>, name: string, value: Value): void {
  Object.defineProperty(record, name, { value, configurable: true, enumerable: true, writable: true });
}
