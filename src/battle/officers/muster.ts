import type { Actor, BattleState, Era, Formation, OwnerId } from '../../records/battleTypes';
import { sameOwner } from '../../rules/ownership';

/** Everything of an owner that can be shared out in one era. */
export interface Muster {
  owner: OwnerId;
  era: Era;
  /** The formations of the whole side; new ones are added here. */
  all: Formation[];
  formations: Formation[];
  /** The player's formation that is to be shared out, if he named one. */
  source: Formation | undefined;
  pool: Actor[];
  /** The formations from which the pool comes. */
  occupied: Formation[];
}

/** Null when there is nothing to share out, or when the named formation isn't the player's to give. */
export function musterForces(
  s: BattleState,
  owner: OwnerId,
  era: Era,
  sourceId: string | undefined,
  handover: boolean,
): Muster | null {
  const all = s.commandAllFormations ?? s.formations;
  const formations = all.filter((f) => f.era === era && !f.officerAI && sameOwner(f.networkOwner, owner));
  const source = formations.find((f) => f.id === sourceId);
  if (sourceId && (!source || source.officerId)) return null;
  const sharing = source && !handover ? formations.filter((f) => f === source || f.officerId) : formations;
  const ids = new Set(sharing.map((f) => f.id));
  const pool = s.units.filter((u) => {
    if (!u.alive || (u.type !== 'vehicle' && u.type !== 'infantry')) return false;
    if (!u.formationId || !ids.has(u.formationId)) return false;
    return u.team === (s.commandTeam ?? 0) && sameOwner(u.networkOwner, owner);
  });
  const occupied = formations.filter((f) => pool.some((u) => u.formationId === f.id));
  if (pool.length === 0 || (source && !occupied.includes(source))) return null;
  return { owner, era, all, formations, source, pool, occupied };
}
