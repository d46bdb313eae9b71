import { setOwnEntry } from '../../rules/outsideRecord';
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

/** The same, but an earlier copy is taken again as long as it says the same: whoever compares them sees it at once. */
export function cleanAgain<Value>(value: Value, earlier: Value | undefined): Value {
  return isCopy(earlier, value) ? (earlier as Value) : clean(value);
}

function isCopy(copy: unknown, value: unknown): boolean {
  if (copy === value) return true;
  if (typeof value !== 'object' || typeof copy !== 'object' || value === null || copy === null) return false;
  let members = 0;
  for (const name in value) {
    const member = (value as Record<string, unknown>)[name];
    if (member === undefined) continue;
    const known = (copy as Record<string, unknown>)[name];
    if (known !== member) {
      if (privateKeys.has(name)) continue;
      if (!isCopy(known, member)) return false;
    }
    members++;
  }
  return members === Object.keys(copy).length;
}

function copied(value: unknown): unknown {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null;
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map((item) => copied(item) ?? null);
  const fields = value as Record<string, unknown>;
  if (isWholePublic(fields)) return copiedWhole(fields);
  const record: Record<string, unknown> = {};
  for (const name in fields) {
    const member = fields[name];
    if (member === undefined || privateKeys.has(name)) continue;
    // Records by player id may hold this name; assigned, it would replace the copy's prototype.
    if (name === '__proto__') setOwnEntry(record, name, copied(member));
    else record[name] = copied(member);
  }
  // Filled member by member, a large record becomes slow to read. Its copy doesn't.
  return { ...record };
}

function isWholePublic(fields: Record<string, unknown>): boolean {
  for (const name in fields) if (fields[name] === undefined || privateKeys.has(name)) return false;
  return true;
}

/** A record that grows member by member takes several times as long. */
function copiedWhole(fields: Record<string, unknown>): Record<string, unknown> {
  const record = { ...fields };
  for (const name in record) {
    const member = record[name];
    const copy = copied(member);
    if (copy !== member) record[name] = copy;
  }
  return record;
}
