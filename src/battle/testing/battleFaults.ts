import type { Actor, BattleState } from '../../records/battleTypes';
import { create } from '../state/createBattle';
import { livingActors } from '../state/forces';

/** What is wrong with the record of a battle: nothing, however long it has been fought. */
export function battleFaults(s: BattleState): string[] {
  return [...shapeFaults(s), ...listFaults(s), ...numberFaults(s)];
}

/** All records of a kind have the same fields from the start, or everybody reads them slowly. */
function shapeFaults(s: BattleState): string[] {
  const late = (record: object, born: object) => Object.keys(record).filter((field) => !(field in born));
  const fresh = create();
  const faults = late(s, fresh).map((field) => `the battle got ${field} after its start`);
  for (const a of livingActors(s)) {
    for (const field of late(a, fresh.units[0])) faults.push(`${a.id} has ${field}, and others don't`);
  }
  return faults;
}

function listFaults(s: BattleState): string[] {
  const faults: string[] = [];
  const groups = new Set(
    [...s.formations, ...s.enemyGroups, ...(s.networkEnemyFormations ?? [])].map((f) => f.id),
  );
  const listed = new Set<Actor>();
  const lists = [s.units, s.enemies, s.scouts, s.supportUnits, s.autonomous, s.flights, s.airborneTeams];
  for (const a of lists.flat()) {
    if (listed.has(a)) faults.push(`${a.id} is in two lists`);
    listed.add(a);
    if (!a.alive) faults.push(`${a.id} is dead and still there`);
    if (s.actorIndex.get(a.id) !== a) faults.push(`${a.id} is not the one in the index`);
    // The right side's guns and scouts stand in groups of their own that have no record.
    const fights = a.type === 'vehicle' || a.type === 'infantry';
    if (fights && a.formationId && !groups.has(a.formationId)) faults.push(`${a.id} has no ${a.formationId}`);
    if (a.escortId && !s.actorIndex.has(a.escortId)) faults.push(`${a.id} follows no ${a.escortId}`);
  }
  for (const id of s.queued) if (!s.planQueue.includes(id)) faults.push(`${id} waits outside the queue`);
  return faults;
}

/** An amount may be infinite where nobody has come nearer to his goal yet. */
function numberFaults(s: BattleState): string[] {
  const faults: string[] = [];
  const seen = new Set<object>();
  const visit = (value: unknown, path: string) => {
    if (typeof value === 'number' && !Number.isFinite(value) && !path.endsWith('physicsProgressDistance')) {
      faults.push(`${path} is ${value}`);
    }
    if (typeof value !== 'object' || value === null || seen.has(value)) return;
    seen.add(value);
    const members =
      value instanceof Map || value instanceof Set ? [...value.entries()] : Object.entries(value);
    for (const [key, member] of members) visit(member, `${path}.${key}`);
  };
  visit({ ...s }, 'battle');
  return faults;
}
