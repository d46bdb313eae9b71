/** Routes and caches of a running battle: no use to somebody who watches it. */
const OMIT = new Set([
  'path',
  'planQueue',
  'queued',
  'nav',
  'actorIndex',
  'machineAnchors',
  'physicsBlockedBy',
  'physicsDetour',
  'localSteering',
  'localSteeringCheck',
  'stationSlots',
  'heldOffsets',
  'membersById',
]);

export function isLeftOut(key: string): boolean {
  return OMIT.has(key);
}

/** A copy for a recording, as JSON would keep it. An absent value becomes null. */
export function clone<T>(value: T): T {
  return (isRecord(value) ? copyRecord(value) : (value ?? null)) as T;
}

function copyRecord(record: object): object {
  if (Array.isArray(record)) return record.map(kept);
  const copy: Record<string, unknown> = {};
  const fields = record as Record<string, unknown>;
  // Quicker than a list of the entries, and records of a battle inherit nothing.
  for (const key in fields) {
    const value = fields[key];
    if (value !== undefined && !OMIT.has(key)) copy[key] = kept(value);
  }
  return copy;
}

function kept(value: unknown): unknown {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null;
  return clone(value);
}

function isRecord(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}
