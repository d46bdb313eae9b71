import type { Actor, BattleState, DemolitionJob, Point } from '../../records/battleTypes';
import { standingPlace } from '../../rules/battlefield/standingPlace';
import { isWithin } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { emit } from '../events/eventLog';
import { redirect, routeTo } from '../motion/routeRequests';
import { livingActors } from '../state/forces';
import { combatHome, combatRush } from './aiming';
import { knownTo } from './combatTargets';
import { type AssaultPlan, hasCharges, type Objective } from './demolitionSquads';
import { launch } from './launchProjectile';

/** How far from the centre of a building soldiers work at its walls: the barracks are the larger ones. */
const LABORATORY_WALLS = 55;
const BARRACKS_WALLS = 76;
/** This near to that circle they can work, and this near they count as there. */
const AT_WORK = 7;
const ARRIVED = 13;
/** Seconds to fix a charge, and from the signal until the charges go off. */
const INSTALLING = 2;
const BREACH_DELAY = 2;
/** Nobody waits longer than this for the rest of the squad. */
const SQUAD_WAIT_SECONDS = 8;

/** Leads a soldier to the building that his squad is to blow up; true while he is busy with it. */
export function demolition(s: BattleState, a: Actor, { objectives }: AssaultPlan): boolean {
  if (a.type !== 'infantry' || !hasCharges(a)) return false;
  let objective = a.demolition ? objectiveOf(a, a.demolition, objectives) : null;
  if (a.demolition && !objective) dropDemolition(s, a, a.demolition);
  if (a.reaction || !due(s.elapsed, a.demolitionReadyAt)) return false;
  if (!a.demolition) {
    objective = assignedObjective(a, objectives);
    if (objective) {
      const { x, y } = a.goal;
      a.demolition = { labId: objective.id, goal: { x, y }, startedAt: null, nextRoute: 0 };
    }
  }
  if (!a.demolition || !objective) return false;

  a.heading = Math.atan2(objective.y - a.y, objective.x - a.x);
  a.coverVehicleId = null;
  if (isWithin(a, objective, wallsOf(objective) + AT_WORK)) install(s, a, a.demolition, objective);
  else approach(s, a, a.demolition, objective);
  return true;
}

export function sendHome(s: BattleState, a: Actor, saved: Point): void {
  routeTo(s, a, combatHome(a, saved), combatRush(a));
}

export function halt(s: BattleState, a: Actor): void {
  a.path = [];
  a.pathIndex = 0;
  a.needsPath = false;
  s.queued.delete(a.id);
}

/** Makes everybody run from a charge that has just been planted. */
export function retreatCharge(
  s: BattleState,
  planter: Actor,
  target: Point & Pick<Objective, 'assaultSquad' | 'breachAt'>,
  home: Point,
): void {
  if (planter.modernRole === 'dog') planter.chargeReturnUntil = s.elapsed + 8;
  const breached = target.breachAt != null && s.elapsed >= target.breachAt;
  for (const a of livingActors(s)) {
    if (a.type !== 'infantry' || a.team !== planter.team || !isWithin(a, target, 120)) continue;
    if (breached && a.demolition && target.assaultSquad?.includes(a.id)) continue;
    const { x, y } = combatHome(a, a === planter ? home : a.goal);
    a.reaction = {
      until: s.elapsed + 6.5,
      resumeGoal: { x, y },
      resumeRush: a.commandActive ? combatRush(a) : false,
    };
    redirect(s, a, standingPlace(beside(target, a, 170), 'infantry'), true);
  }
}

/** The point at a distance from a target, on the actor's side of it. */
export function beside(target: Point, a: Point, distance: number): Point {
  const angle = Math.atan2(a.y - target.y, a.x - target.x);
  return { x: target.x + Math.cos(angle) * distance, y: target.y + Math.sin(angle) * distance };
}

/** Gives a job up and goes back to where it began. */
function dropDemolition(s: BattleState, a: Actor, job: DemolitionJob): void {
  a.demolition = null;
  if (!a.reaction) sendHome(s, a, job.goal);
}

/** A soldier who is under fire or has lost sight of the building has no objective. */
function objectiveOf(a: Actor, job: DemolitionJob, objectives: readonly Objective[]): Objective | null {
  if (a.reaction) return null;
  const objective = objectives.find(({ id }) => id === job.labId);
  return objective && knownTo(objective, a.team) ? objective : null;
}

function assignedObjective(a: Actor, objectives: readonly Objective[]): Objective | null {
  let nearest: Objective | null = null;
  let least = 1100;
  for (const objective of objectives) {
    if (!objective.assaultSquad?.includes(a.id)) continue;
    if (objective.team === a.team || !knownTo(objective, a.team)) continue;
    const distance = Math.hypot(objective.x - a.x, objective.y - a.y);
    if (distance > least || (nearest && distance === least)) continue;
    least = distance;
    nearest = objective;
  }
  return nearest;
}

function approach(s: BattleState, a: Actor, job: DemolitionJob, objective: Objective): void {
  job.startedAt = null;
  if (s.elapsed < job.nextRoute) return;
  job.nextRoute = s.elapsed + 2;
  routeTo(s, a, beside(objective, a, wallsOf(objective)));
}

function wallsOf(objective: Objective): number {
  return 'captureRadius' in objective ? BARRACKS_WALLS : LABORATORY_WALLS;
}

function install(s: BattleState, a: Actor, job: DemolitionJob, objective: Objective): void {
  halt(s, a);
  if (job.startedAt === null) {
    job.startedAt = s.elapsed;
    emit(s, 'demolition_installing', { unitId: a.id, labId: objective.id });
  }
  const waited = s.elapsed - job.startedAt;
  if (objective.breachAt == null && (waited > SQUAD_WAIT_SECONDS || squadIsReady(s, objective))) {
    objective.breachAt = s.elapsed + BREACH_DELAY;
  }
  if (objective.breachAt == null || s.elapsed < objective.breachAt || waited < INSTALLING) return;
  if (!launch(s, a, objective, 'demolition')) return;
  a.demolitionReadyAt = s.elapsed + 10;
  objective.assaultCompleted ??= [];
  objective.assaultCompleted.push(a.id);
  a.demolition = null;
  retreatCharge(s, a, objective, job.goal);
  emit(s, 'demolition_planted', { unitId: a.id, labId: objective.id });
}

/** Three men at the wall are enough to begin, or all that are left. */
function squadIsReady(s: BattleState, objective: Objective): boolean {
  let able = 0;
  let arrived = 0;
  for (const id of objective.assaultSquad ?? []) {
    const member = s.actorIndex.get(id);
    if (!member || !hasCharges(member)) continue;
    able++;
    if (isWithin(member, objective, wallsOf(objective) + ARRIVED)) arrived++;
  }
  return arrived >= Math.min(3, able);
}
