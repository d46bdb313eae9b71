import type { Actor, BattleState, PatrolJob, PerTeam, Point } from '../../records/battleTypes';
import { passable } from '../../rules/battlefield/passability';
import { type Nearest, searchNearest } from '../../rules/collision/nearestPlace';
import { filePlaces, type PlaceGrid } from '../../rules/collision/placeGrid';
import { squaredDistance } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { activeTarget, teamOf } from '../fire/combatTargets';
import type { Target, TargetList } from '../fire/targetList';
import { routeTo } from '../motion/routeRequests';
import { visibilityQuery } from '../sight/vision';
import { livingActors } from '../state/forces';
import { isFighting } from '../state/soldierDuties';
import { escortPoint } from './escortPairing';

/** What the patrols of one escort pass share. What is optional is worked out by the first who needs it. */
export interface PatrolWatch {
  targets: TargetList;
  /** By vehicle: its living escorts, who go on patrol in turn. */
  escorts: ReadonlyMap<string, readonly Actor[]>;
  /** Everybody who looks out, and by team what its side sees of a point. */
  lookouts?: readonly Actor[];
  sight: PerTeam<((point: Point) => boolean) | null>;
  /** By team: whom its patrols may run into, known or not. */
  hostile?: PerTeam<PlaceGrid>;
}

/** Battle time of the first patrols, and the seconds between two of one vehicle. */
const PATROL_INTERVAL = 5;
const PATROL_TIME = 16;
const PATROL_REACH = 200;
const DIRECTIONS = 12;

/** One soldier of a vehicle at a time scouts ahead. Answers whether the patrol has this one for now. */
export function escortPatrol(
  s: BattleState,
  u: Actor,
  v: Actor | null,
  contact: Target | null,
  watch: PatrolWatch,
): boolean {
  if (!v) {
    u.patrolJob = null;
    return false;
  }
  if (u.patrolJob) return continuePatrol(s, u, v, u.patrolJob, contact, watch);
  if (contact || v.battleSupport || u.reinforcementJoining || isFighting(s, u)) return false;
  if (!due(s.elapsed, v.nextPatrolAt ?? PATROL_INTERVAL)) return false;
  // The turn waits for its soldier, also while he is busy.
  const escorts = watch.escorts.get(v.id);
  if (!escorts || escorts[(v.patrolTurn ?? 0) % escorts.length] !== u) return false;
  return startPatrol(s, u, v, watch);
}

function continuePatrol(
  s: BattleState,
  u: Actor,
  v: Actor,
  job: PatrolJob,
  contact: Target | null,
  watch: PatrolWatch,
): boolean {
  if (!job.returning) {
    const arrived = squaredDistance(u, job.destination) <= 20 * 20;
    if (contact || arrived || due(s.elapsed, job.until) || seesEnemy(u, watch)) {
      turnBack(s, u, v, job);
    }
  }
  if (!job.returning) {
    u.combatBehavior = 'patrol_explore';
    return true;
  }
  if (squaredDistance(u, v) <= 80 * 80) {
    u.patrolJob = null;
    if (v.patrolUnitId === u.id) v.patrolUnitId = null;
    v.nextPatrolAt = Math.max(v.nextPatrolAt ?? PATROL_INTERVAL, s.elapsed);
    return false;
  }
  routeTo(s, u, escortPoint(u, v), Boolean(v.avoidVision));
  u.combatBehavior = 'patrol_return';
  return true;
}

function turnBack(s: BattleState, u: Actor, v: Actor, job: PatrolJob): void {
  job.returning = true;
  u.targetId = null;
  u.armorTargetId = null;
  routeTo(s, u, escortPoint(u, v), Boolean(v.avoidVision));
}

/** One record for all searches. */
const nearest: Nearest = { place: -1, squaredDistance: 0 };

function seesEnemy(u: Actor, watch: PatrolWatch): boolean {
  watch.hostile ??= fileHostile(watch.targets.entries);
  nearest.place = -1;
  nearest.squaredDistance = Number.POSITIVE_INFINITY;
  searchNearest(watch.hostile[u.team], u, u.visionRange, nearest);
  return nearest.place >= 0;
}

function fileHostile(entries: readonly Target[]): PerTeam<PlaceGrid> {
  const listed: PerTeam<number[]> = [[], []];
  for (let place = 0; place < entries.length; place++) {
    const t = entries[place];
    if (activeTarget(t)) listed[teamOf(t) === 0 ? 1 : 0].push(place);
  }
  return [filePlaces(entries, listed[0]), filePlaces(entries, listed[1])];
}

function startPatrol(s: BattleState, u: Actor, v: Actor, watch: PatrolWatch): boolean {
  const destination = patrolDestination(s, u, v, watch);
  v.patrolTurn = (v.patrolTurn ?? 0) + 1;
  v.nextPatrolAt = s.elapsed + PATROL_INTERVAL;
  if (!destination) return false;

  const earlier = v.patrolUnitId ? s.actorIndex.get(v.patrolUnitId) : undefined;
  if (earlier?.patrolJob && !earlier.patrolJob.returning) turnBack(s, earlier, v, earlier.patrolJob);
  v.patrolUnitId = u.id;
  u.patrolJob = { destination, until: s.elapsed + PATROL_TIME, returning: false };
  u.combatBehavior = 'patrol_explore';
  u.targetId = null;
  u.armorTargetId = null;
  routeTo(s, u, destination);
  return true;
}

/** The way ahead of the vehicle behind which the side sees nothing yet. */
function patrolDestination(s: BattleState, u: Actor, v: Actor, watch: PatrolWatch): Point | null {
  watch.lookouts ??= livingActors(s);
  watch.sight[u.team] ??= visibilityQuery(s, u.team, watch.lookouts);
  const seen = watch.sight[u.team];
  const direction = patrolDirection(v);
  const horizon = PATROL_REACH + u.visionRange * 0.8;
  let best: Point | null = null;
  let bestScore = Number.NEGATIVE_INFINITY;
  for (let i = 0; i < DIRECTIONS; i++) {
    const angle = direction + (i / (DIRECTIONS - 1) - 0.5) * 0.8 * Math.PI;
    const ahead = Math.cos(angle - direction) * 100;
    // Not even an unseen place there would be better.
    if (ahead + 1000 <= bestScore) continue;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    const point = { x: v.x + cos * PATROL_REACH, y: v.y + sin * PATROL_REACH };
    if (!passable(point.x, point.y, 'infantry')) continue;
    const unseen = !seen?.({ x: v.x + cos * horizon, y: v.y + sin * horizon });
    const score = (unseen ? 1000 : 0) + ahead;
    if (score <= bestScore) continue;
    best = point;
    bestScore = score;
  }
  return best;
}

function patrolDirection(v: Actor): number {
  if (v.goal && squaredDistance(v, v.goal) > 30 * 30) return Math.atan2(v.goal.y - v.y, v.goal.x - v.x);
  return v.defenseHeading ?? v.heading ?? 0;
}
