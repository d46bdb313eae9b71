import type { Actor, BattleState } from '../../records/battleTypes';
import { runtimeFor } from '../../rules/collision/runtimes';
import { create } from './createBattle';
import { CONTROL_FIELDS } from './eraControls';
import { keepsKinds } from './fieldKinds';

/**
 * A battle as it is saved. It holds the battle's own records, not copies: store it at once and whole, in a
 * way that keeps shared records shared (a structured clone does).
 */
export interface Checkpoint {
  version: 1;
  data: Record<string, unknown>;
  actors: Map<string, Actor>;
  queued: Set<string>;
  pass: boolean;
  danger: boolean;
}

const INCOMPLETE = '单机存档不完整';

/** Only a battle that this device runs, and that isn't over, can be saved. */
export function checkpoint(s: BattleState): Checkpoint | null {
  if (s.network || s.isReplay || s.result || !isResumable(s.phase)) return null;
  const data: Record<string, unknown> = { ...s };
  for (const field of CONTROL_FIELDS) delete data[field];
  return {
    version: 1,
    data,
    actors: s.actorIndex,
    queued: s.queued,
    pass: s.barracksPassThrough,
    danger: s.dangerRadius,
  };
}

/** Goes on with a saved battle in a new record. Search graphs and other caches fill again by themselves. */
export function restoreCheckpoint(record: Checkpoint): BattleState {
  if (!isComplete(record)) throw new Error(INCOMPLETE);
  const { data, actors, queued } = record;
  const s = create(data.randomState as number);
  const fields = s as unknown as Record<string, unknown>;
  if (!keepsKinds(s, data)) throw new Error(INCOMPLETE);
  for (const name of Object.keys(data)) if (!(name in Object.prototype)) fields[name] = data[name];
  s.actorIndex.clear();
  for (const [id, a] of actors) s.actorIndex.set(id, a);
  for (const id of queued) s.queued.add(id);
  s.physicsRuntime = runtimeFor(s.navigationProfile);
  s.barracksPassThrough = record.pass;
  s.dangerRadius = record.danger;
  if (s.phase === 'running') {
    s.inputMode = { kind: 'none' };
    s.selectedFormation = null;
  }
  return s;
}

function isResumable(phase: unknown): boolean {
  return phase === 'running' || phase === 'targeting';
}

/** A save comes from outside: it may be old, cut off or of another kind. */
function isComplete(record: Checkpoint | null | undefined): record is Checkpoint {
  if (record?.version !== 1 || !record.data) return false;
  const { data, actors } = record;
  if (data.network || data.result || data.isReplay || !isResumable(data.phase)) return false;
  if (!Number.isFinite(data.elapsed) || !(actors instanceof Map) || !(record.queued instanceof Set))
    return false;
  const { activeEra, eraControls, units } = data as Partial<BattleState>;
  if (!activeEra || !eraControls || !Object.hasOwn(eraControls, activeEra)) return false;
  return Array.isArray(units) && units.every((u) => actors.get(u?.id) === u);
}
