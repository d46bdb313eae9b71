/** What a battle keeps for itself, wherever it stands: routes, plans, caches and the orders of the other side. */
export const privateKeys: ReadonlySet<string> = new Set([
  'path',
  'pathIndex',
  'needsPath',
  'planQueue',
  'heldOffsets',
  'stationSlots',
  'physicsDetour',
  'localSteering',
  'testHazardOrder',
  'routeReadyAt',
  'reaction',
  'planBudget',
  'commandRoute',
  'orphanOrderAt',
  'machineAnchors',
  'enemyFireMission',
  'networkEnemyControls',
  'networkFire',
  'nav',
  'queued',
  'actorIndex',
  'networkFactionState',
]);

/**
 * A deep copy as players may get it: without the private fields, and otherwise as text would carry it, without
 * absent members and with null for numbers that are not finite.
 */
export function clean<Value>(value: Value): Value {
  return copied(value) as Value;
}

function copied(value: unknown): unknown {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null;
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map((item) => copied(item) ?? null);
  const record: Record<string, unknown> = {};
  for (const name of Object.keys(value)) {
    const member = (value as Record<string, unknown>)[name];
    if (member === undefined || privateKeys.has(name)) continue;
    // Records by player id may hold this name; assigned, it would replace the copy's prototype.
    if (name === '__proto__') Object.defineProperty(record, name, { ...OWN, value: copied(member) });
    else record[name] = copied(member);
  }
  return record;
}

const OWN = { writable: true, enumerable: true, configurable: true };
