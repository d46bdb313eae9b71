/*
 * Bundles functions and tables of the battle into objects that are handed to the computer's side,
 * which thus gets them as arguments. Most entries pass straight through, some under another name.
 * The small functions at the end adapt the rest, by choosing between two operations, filling in
 * arguments or limiting a point to the field. They are function declarations and so can be used in
 * the tables above them.
 */
import type {
  CoordinationTickApi,
  ModernTickApi,
  OpponentApi,
  PersonalTacticalApi,
  TacticalApi,
} from '../ai/battleServices';
import { spawnPoint } from '../ai/danger/shelter';
import type { Actor, BattleState, Formation, Point } from '../records/battleTypes';
import { HEIGHT, WIDTH } from '../rules/battlefield/battlefieldLayout';
import { movementProfile } from '../rules/battlefield/movementProfile';
import { nearest } from '../rules/battlefield/pathGrid';
import { clamp } from '../rules/clamp';
import { emit } from './events/eventLog';
import { aimReady } from './fire/aiming';
import { combatTargets } from './fire/combatTargets';
import { launch } from './fire/launchProjectile';
import { fireFormation } from './fire/unitFire';
import { redirect, routeTo } from './motion/routeRequests';
import { planGroup } from './officers/aiGroups';
import { dispatchPatrol } from './recon/scoutPatrols';
import { supplyAvailable, supplyEra } from './research/supplyEra';
import { actor } from './state/actorFactory';
import { random } from './state/battleRandom';
import { ARTILLERY_RADIUS, BASES, COMMANDS, ROCKET_RADIUS } from './state/battleTables';
import { centroid, formationMembers, livingActors } from './state/forces';
import { birthIdentity } from './state/unitOwnership';
import { assignFormation } from './stations/formationStations';
import { startRocketSalvo } from './support/rocketLauncher';
import { replenishSupport } from './support/supportSupply';
import { personalMove, restorePersonal } from './tactics/contactOrders';

// The battle's operations as the computer's side gets them.

export const tacticalApi: TacticalApi = { BASES, livingActors, routeTo: route, random, regroup };

export const opponentApi: OpponentApi = {
  planGroup,
  supplyAvailable,
  BASES,
  actor,
  era: supplyEra,
  random,
  // The owner is spread in last, so it replaces a networkOwner already in the data.
  birthIdentity: (s, data, owner) => birthIdentity(s, { ...data, networkOwner: owner }),
  routeTo,
  replenishSupport,
  startRocketSalvo,
  dispatchPatrol,
  livingActors,
  ARTILLERY_RADIUS,
  ROCKET_RADIUS,
  // Supplies the tactical table, so that callers need to give the battle and the team alone.
  spawnPoint: (s, team) => spawnPoint(s, team, tacticalApi),
};

export const personalTacticalApi: PersonalTacticalApi = {
  members: formationMembers,
  center: centroid,
  nearest,
  move: personalMove,
  restore: restorePersonal,
  fire: fireFormation,
  shapes: COMMANDS,
  arrived,
};

/**
 * Here nearest first pulls the point inside the field, unlike the plain one in the personal table.
 */
export const coordinationTickApi: CoordinationTickApi = { routeTo, emit, nearest: nearestInside };

export const modernTickApi: ModernTickApi = {
  livingActors,
  combatTargets,
  routeTo,
  random,
  launch,
  aimReady,
  avoiding,
};

function route(s: BattleState, a: Actor, p?: Point | null, rush?: boolean, urgent?: boolean): void {
  // Urgent orders go to redirect, others to routeTo; both get the same arguments, and a missing
  // point is passed on as it is.
  (urgent ? redirect : routeTo)(s, a, p, rush);
}

/** Members keep their stations; a formation that defends also keeps its place. */
function regroup(s: BattleState, f: Formation): void {
  assignFormation(s, f, f.stage.startsWith('defend') ? f.defenseAnchor : null, true);
}

/**
 * A member without a station counts as arrived, and so does a formation without members. With
 * stations, one member 70 or more away is enough to make the answer false.
 */
function arrived(s: BattleState, f: Formation): boolean {
  return formationMembers(s, f).every(({ x, y, formationStation: station }) => {
    return !station || Math.hypot(x - station.x, y - station.y) < 70;
  });
}

function nearestInside(p: { x: number; y: number }, a: Actor) {
  // Keeps 40 from each edge before the search: an x of 10 becomes 40. The search then uses the
  // movement profile of this actor.
  return nearest({ x: clamp(p.x, 40, WIDTH - 40), y: clamp(p.y, 40, HEIGHT - 40) }, movementProfile(a));
}

/**
 * False for an actor whose formation isn't evading, and for one that matches no formation.
 */
function avoiding(s: BattleState, a: Actor): boolean {
  // Hardly any formation evades: names are compared last.
  for (const f of s.formations) if (f.evading && f.id === a.formationId) return true;
  return false;
}
