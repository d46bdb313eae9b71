/**
 * Where two records first differ, as in "units.12.x: 3 ≠ 4", or null when they are the same all through.
 * Records that appear more than once are compared once.
 */
export function firstDifference(a: unknown, b: unknown, path = '', seen = new Set<object>()): string | null {
  if (Object.is(a, b)) return null;
  if (!isRecord(a) || !isRecord(b)) return `${path}: ${shown(a)} ≠ ${shown(b)}`;
  if (seen.has(a)) return null;
  seen.add(a);
  const left = members(a);
  const right = members(b);
  for (const key of new Set([...left.keys(), ...right.keys()])) {
    const difference = firstDifference(
      left.get(key),
      right.get(key),
      path ? `${path}.${key}` : `${key}`,
      seen,
    );
    if (difference) return difference;
  }
  return null;
}

/** A map and a set count their members by place: their order is part of the battle. */
function members(record: object): Map<unknown, unknown> {
  if (record instanceof Map || record instanceof Set) return new Map([...record].entries());
  return new Map(Object.entries(record));
}

function isRecord(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}

function shown(value: unknown): string {
  return isRecord(value) ? (Array.isArray(value) ? 'a list' : 'a record') : String(value);
}
