import type { Actor, BattleState, Formation, Point } from '../../records/battleTypes';
import { segmentPassable } from '../../rules/battlefield/passability';
import { squaredDistance } from '../../rules/distances';
import { armorContact, chooseTarget } from '../fire/chooseTarget';
import { combatTargets } from '../fire/combatTargets';
import type { TargetList } from '../fire/targetList';
import { routeTo } from '../motion/routeRequests';
import { defendingInfantry, holdsGround, isFighting } from '../state/soldierDuties';
import { defensiveManeuver, stepTo } from './defensiveManeuver';
import { escortPoint, pairEscorts } from './escortPairing';
import { escortPatrol, type PatrolWatch } from './escortPatrol';
import { updateOrphans } from './orphanFormations';

/**
 * Decides for every soldier of the commanding side whether he follows his vehicle, scouts, fights or rests, and for the
 * computer's soldiers too. A right side that players command has a pass of its own: steered in both, its soldiers
 * would turn round each time.
 */
export function followEscorts(s: BattleState): void {
  if (s.units.some((u) => isStray(s, u))) pairEscorts(s);
  updateOrphans(s);
  const pass = openPass(s);
  for (const u of s.units) if (isSteered(u)) steer(s, u, pass);
  if (s.aiEnabled) for (const u of s.enemies) if (isSteered(u)) steer(s, u, pass);
}

/** What all soldiers of one pass look up. */
interface EscortPass {
  targets: TargetList;
  /** The commanding side's formations by id. */
  formations: Map<string, Formation>;
  /** The other side's, as far as players with loadouts of their own command them. */
  otherFormations: Map<string, Formation>;
  watch: PatrolWatch;
}

/** The first rule that applies decides. */
function steer(s: BattleState, u: Actor, pass: EscortPass): void {
  const v = livingVehicle(s, u);
  if (!v && u.orphan) return;
  if (v && u.reinforcementJoining) {
    followOntoField(s, u, v);
    return;
  }
  if (carriesOrder(s, u, pass)) {
    u.defenseBehavior = null;
    u.combatBehavior = 'personal_formation';
    return;
  }
  const f = u.formationId ? pass.formations.get(u.formationId) : undefined;
  const contact = chooseTarget(u, pass.targets) ?? armorContact(s, u, pass.targets);
  const busy = contact !== null || isFighting(s, u);
  if (!busy && f && u.formationStation && holdsPlacedMarch(f)) return;
  if (!busy && v && rejoinsVehicle(s, u, v, f)) return;
  if (escortPatrol(s, u, v, contact, pass.watch)) return;
  if (busy && f?.task !== 'rush') defensiveManeuver(s, u, v, contact);
  else if (f && holdsGround(f) && defendingInfantry(s, u)) defensiveManeuver(s, u, v, null);
  else restByVehicle(s, u, v, f);
}

function openPass(s: BattleState): EscortPass {
  const others = s.personalProfiles ? (s.commandOtherFormations ?? s.networkEnemyFormations) : undefined;
  const targets = combatTargets(s);
  return {
    targets,
    formations: new Map(s.formations.map((f) => [f.id, f])),
    otherFormations: new Map(others?.map((f) => [f.id, f])),
    watch: { targets, escorts: escortsByVehicle(s), sight: [null, null] },
  };
}

function escortsByVehicle(s: BattleState): Map<string, Actor[]> {
  const escorts = new Map<string, Actor[]>();
  for (const side of [s.units, s.enemies]) {
    for (const u of side) {
      if (u.type !== 'infantry' || u.alive === false || !u.escortId) continue;
      const squad = escorts.get(u.escortId);
      if (squad) squad.push(u);
      else escorts.set(u.escortId, [u]);
    }
  }
  return escorts;
}

/** A living soldier without a vehicle of his own formation. */
function isStray(s: BattleState, u: Actor): boolean {
  if (u.type !== 'infantry' || u.alive === false) return false;
  const vehicle = livingVehicle(s, u);
  return !vehicle || vehicle.formationId !== u.formationId;
}

/** Machines are steered by rules of their own, and nobody is called away from a task. */
function isSteered(u: Actor): boolean {
  return (
    u.type === 'infantry' &&
    u.alive !== false &&
    !u.modernRole &&
    !u.reaction &&
    !u.demolition &&
    !u.armorAssault
  );
}

function livingVehicle(s: BattleState, u: Actor): Actor | null {
  const vehicle = u.escortId ? s.actorIndex.get(u.escortId) : undefined;
  return vehicle && vehicle.alive !== false ? vehicle : null;
}

function followOntoField(s: BattleState, u: Actor, v: Actor): void {
  routeTo(s, u, escortPoint(u, v), Boolean(v.avoidVision));
  u.moveSpeed = catchUpSpeed(v);
}

/** Whether the order or the tactic of his formation moves the soldier. */
function carriesOrder(s: BattleState, u: Actor, pass: EscortPass): boolean {
  if (u.commandActive) return true;
  if (!s.personalProfiles || !u.formationId) return false;
  const own = u.team === (s.commandTeam ?? 0);
  return (own ? pass.formations : pass.otherFormations).get(u.formationId)?.personalControl === true;
}

function holdsPlacedMarch(f: Formation): boolean {
  return f.placedMarch === true && f.hold && f.stage === 'defend_hold';
}

/** After a change of vehicle the soldier first walks over to the new one. */
function rejoinsVehicle(s: BattleState, u: Actor, v: Actor, f: Formation | undefined): boolean {
  if (!u.escortRejoin) return false;
  const place = escortPoint(u, v);
  if (squaredDistance(u, place) <= 18 * 18) {
    u.escortRejoin = false;
    return false;
  }
  u.combatBehavior = 'rejoin_armor';
  u.moveSpeed = catchUpSpeed(v);
  routeTo(s, u, place, f?.task === 'rush');
  return true;
}

function restByVehicle(s: BattleState, u: Actor, v: Actor | null, f: Formation | undefined): void {
  u.defenseBehavior = null;
  u.combatBehavior = 'rest_by_armor';
  if (!u.coverState) u.posture = 'standing';
  if (!v) return;
  if (f) u.combatBehavior = 'formation_march';
  u.coverVehicleId = squaredDistance(u, v) <= 90 * 90 ? v.id : null;
  if (f?.jointSector && f.hold && !v.reserveSupport) return;
  const place = escortPoint(u, v);
  if (squaredDistance(u, place) <= 9 * 9) return;
  followVehicle(s, u, place, f?.task === 'rush');
  u.moveSpeed = catchUpSpeed(v);
  u.heading = Math.atan2(v.y - u.y, v.x - u.x);
}

/** Straight to his place where the ground allows it: most soldiers on the march never need a planned route. */
function followVehicle(s: BattleState, u: Actor, place: Point, rush: boolean): void {
  const exposed = rush && nearStrongpoint(s, place);
  if (!exposed && segmentPassable(u, place, 'infantry') && s.physicsRuntime.routeClear(s, u, place)) {
    stepTo(u, place);
    return;
  }
  const underway = u.goal && !u.blocked && u.pathIndex < u.path.length;
  if (!underway || squaredDistance(u.goal, place) > 18 * 18) routeTo(s, u, place, rush);
}

function nearStrongpoint(s: BattleState, place: Point): boolean {
  for (const contact of s.contacts) {
    if (!contact.active || !contact.known) continue;
    const reach = contact.radius + 45;
    if (squaredDistance(place, contact) <= reach * reach) return true;
  }
  return false;
}

function catchUpSpeed(v: Actor): number {
  return Math.max(34, (v.moveSpeed ?? 27) + 7);
}
