/*
 * Decides which buildings can be blown up and which soldiers are to do it. The plan is made anew
 * on each call, but the squads are kept on the buildings themselves, where the demolition code
 * reads them, notes who has planted and sets the time of the breach. A squad stays until nobody in
 * it can plant any more, and a new one is called only when no charge is burning there.
 */
import type { Actor, Base, BattleState, Lab } from '../../records/battleTypes';
import { squaredDistance } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { livingActors } from '../state/forces';
import { knownTo } from './combatTargets';

/** What soldiers with charges go for. */
export type Objective = Lab | Base;

export interface AssaultPlan {
  objectives: Objective[];
  /** Everybody in a squad. */
  members: Set<string>;
}

const SQUAD_SIZE = 6;
const CALL_RANGE = 1000;

/** The laboratories and barracks that can be blown up, and who is told to; squads form once a second. */
export function planAssaults(s: BattleState): AssaultPlan {
  const objectives = demolitionObjectives(s);
  if (due(s.elapsed, s.nextLabAssault)) {
    s.nextLabAssault = s.elapsed + 1;
    formSquads(s, objectives);
  }
  const members = new Set<string>();
  for (const { assaultSquad } of objectives) {
    if (assaultSquad) for (const id of assaultSquad) members.add(id);
  }
  return { objectives, members };
}

function demolitionObjectives(s: BattleState): Objective[] {
  const objectives: Objective[] = [];
  for (const lab of s.research) {
    if (lab.status === 'building' || lab.status === 'researching') objectives.push(lab);
  }
  if (s.matchEnabled) {
    for (const base of s.bases) if (base.active && base.health > 0) objectives.push(base);
  }
  return objectives;
}

function formSquads(s: BattleState, objectives: readonly Objective[]): void {
  // Filled as the buildings are gone through, laboratories first, so a soldier called to an
  // earlier one isn't free for a later one.
  const assigned = new Set<string>();
  const actors = livingActors(s);
  for (const objective of objectives) {
    if (!squadStands(s, objective)) {
      // A new squad would wipe the list of those who have planted and the breach time while the
      // fuse still runs.
      if (chargeIsBurning(s, objective)) continue;
      callSquad(s, objective, actors, assigned);
    }
    for (const id of objective.assaultSquad ?? []) assigned.add(id);
  }
}

/** Whether anybody of the squad can still plant a charge. */
function squadStands(s: BattleState, { assaultSquad = [], assaultCompleted = [] }: Objective): boolean {
  // A man who has planted is done here even with a charge left. An empty squad doesn't stand, so
  // it is called again at the next forming.
  return assaultSquad.some((id) => hasCharges(s.actorIndex.get(id)) && !assaultCompleted.includes(id));
}

function chargeIsBurning(s: BattleState, { id }: Objective): boolean {
  return s.projectiles.some((p) => p.kind === 'demolition' && !p.impacted && p.targetId === id);
}

function callSquad(
  s: BattleState,
  objective: Objective,
  actors: readonly Actor[],
  assigned: ReadonlySet<string>,
): void {
  const near: { a: Actor; distance: number }[] = [];
  for (const a of actors) {
    if (a.type !== 'infantry' || a.team === objective.team || !knownTo(objective, a.team)) continue;
    // Of the soldiers with a modern role only dogs carry charges to buildings.
    if (a.modernRole && a.modernRole !== 'dog') continue;
    if (!hasCharges(a) || assigned.has(a.id) || !due(s.elapsed, a.demolitionReadyAt)) continue;
    const distance = squaredDistance(a, objective);
    if (distance <= CALL_RANGE * CALL_RANGE) near.push({ a, distance });
  }
  near.sort((one, other) => one.distance - other.distance);
  const squad = near.slice(0, SQUAD_SIZE).map(({ a }) => a);
  for (const a of squad) leavePatrol(s, a);
  objective.assaultSquad = squad.map((a) => a.id);
  objective.assaultCompleted = [];
  // A breach time left over from the last squad would let the new one plant without waiting for
  // its men.
  objective.breachAt = undefined;
}

function leavePatrol(s: BattleState, a: Actor): void {
  const escort = a.escortId ? s.actorIndex.get(a.escortId) : undefined;
  // The escort may have sent somebody else by now, and his patrol must not be ended.
  if (escort?.patrolUnitId === a.id) escort.patrolUnitId = null;
  if (a.patrolJob) a.patrolJob = null;
}

export function hasCharges(a: Actor | undefined): boolean {
  return Boolean(a?.alive && a.charges > 0);
}
