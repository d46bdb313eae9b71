/*
 * Settles what follows from a death once the damage has been dealt. `buryActor` runs first: it
 * keeps the last sight, breaks off a salvo, takes the actor out of the index and the queue, leaves
 * the wreck, frees a laboratory's post and reports the loss. For a vehicle, `pairEscortsAgain`
 * runs after that, so the lost one can no longer be found by its id. It lets the pairing hand out
 * new vehicles, compares them with the old ones and moves only the soldiers whose vehicle has
 * changed.
 */
import { rebalance } from '../../ai/opponent/rebalance';
import type { Actor, ActorType, BattleState, DamageContext } from '../../records/battleTypes';
import { emit } from '../events/eventLog';
import { routeTo } from '../motion/routeRequests';
import { escortPoint, pairEscorts } from '../squads/escortPairing';
import { commandView } from '../state/commandView';
import { formationOf } from '../state/formationOf';
import { isFighting } from '../state/soldierDuties';

/** Seconds that a wreck stays, that the dead still see, and until a fallen engineer is replaced. */
const WRECK = 300;
/**
 * Added to the time of death: who dies at 50 s still sees until 52 s.
 */
const LAST_SIGHT = 2;
/**
 * Counted from the death of the engineer: lost at 50 s, he is due to be replaced at 60 s.
 */
const ENGINEER_RESPAWN = 10;

/**
 * Soldiers, scouts and engineers are not in the set, so they die without an entry in `wrecks`.
 */
const LEAVES_WRECK: ReadonlySet<ActorType> = new Set([
  'vehicle',
  'artillery',
  'rocket',
  'aircraft',
  'robot',
  'drone',
]);

/** Clears a dead actor out of everything that would still ask for it; its list drops it within the step. */
export function buryActor(s: BattleState, a: Actor, context: DamageContext): void {
  // An actor without sight of its own has nothing to leave behind and adds no entry.
  if (a.visionRange > 0) keepLastSight(s, a);
  if (a.salvo) {
    // Has to come before the salvo is cleared, since the event reports how many rounds had already
    // been sent.
    emit(s, 'rocket_salvo_interrupted', { rounds: a.salvo.sent, reason: 'destroyed' });
    a.salvo = null;
  }
  // From here on a lookup by id finds nothing, which the new pairing of escorts relies on.
  s.actorIndex.delete(a.id);
  s.queued.delete(a.id);
  leaveWreck(s, a);
  if (a.type === 'engineer') vacatePost(s, a);
  // The position is copied, so the event keeps the place of death. Without a known source team,
  // `friendly` is false.
  emit(s, 'unit_destroyed', {
    sourceTeam: context.sourceTeam,
    targetTeam: a.team,
    unitId: a.id,
    unitType: a.type,
    position: { x: a.x, y: a.y },
    era: a.era,
    friendly: context.sourceTeam === a.team,
  });
}

function keepLastSight(s: BattleState, a: Actor): void {
  const { x, y, z, team, type, flying, visionRange } = a;
  // The list is created with the first death that needs it; until then the field may be absent.
  s.deathVision ??= [];
  s.deathVision.push({ x, y, z, team, type, flying, visionRange, expiresAt: s.elapsed + LAST_SIGHT });
}

/** Also a page that only hears of the death does so. */
export function leaveWreck(s: BattleState, a: Actor): void {
  // The caller need not sort out the types beforehand: for an actor that leaves no wreck nothing
  // happens.
  if (!LEAVES_WRECK.has(a.type)) return;
  const { id, type, role, x, y, heading, era, team, hit } = a;
  const expiresAt = s.elapsed + WRECK;
  s.wrecks.push({ id, type, role, x, y, heading, era, team, time: s.elapsed, expiresAt, hit });
}

function vacatePost(s: BattleState, a: Actor): void {
  for (const lab of s.research) {
    // A destroyed laboratory keeps its status, so the death of its engineer cannot turn it back
    // into one that waits for a successor.
    if (lab.engineer?.id !== a.id || lab.status === 'destroyed') continue;
    lab.status = 'engineer_lost';
    // The building progress is lost, not paused: a laboratory at 12 starts again from 0.
    lab.build = 0;
    lab.engineerRespawnAt = s.elapsed + ENGINEER_RESPAWN;
  }
}

/** The soldiers of a lost vehicle share out among those that their side and era have left. */
export function pairEscortsAgain(s: BattleState, lost: Actor): void {
  // Only infantry of the same side and era that is still alive is paired again.
  const side = lost.team === 0 ? s.units : s.enemies;
  const soldiers = side.filter((a) => a.alive && a.type === 'infantry' && a.era === lost.era);
  // Must be noted before the pairing, which writes the new ids into the same soldiers. Without
  // these old values nobody could tell whose vehicle has changed.
  const before = soldiers.map((a) => a.escortId);
  if (isComputers(s, lost)) rebalance(s);
  else pairEscorts(commandView(s, lost.team), lost.era);
  soldiers.forEach((soldier, i) => {
    // Soldiers who keep their vehicle are skipped, so their patrols and routes are not interrupted
    // by a loss that does not concern them.
    if (soldier.escortId !== before[i]) changeEscort(s, soldier, before[i]);
  });
}

/** Whether one of the computer's groups has him, and not a formation. */
function isComputers(s: BattleState, { team }: Actor): boolean {
  // With the computer opponent switched off, team 1 is paired and stationed by formations just as
  // team 0 is.
  return team === 1 && s.aiEnabled;
}

/**
 * Loosens a soldier from his former vehicle and ties him to the new one, if there is one. Without
 * a living vehicle he only loses the old duties and is not told to rejoin.
 */
function changeEscort(s: BattleState, soldier: Actor, oldId: string | null | undefined): void {
  const old = oldId ? s.actorIndex.get(oldId) : undefined;
  // Cleared only if the old vehicle still names this soldier, so that another man's patrol is left
  // alone. For the lost vehicle itself the index has no entry any more and nothing is done.
  if (old?.patrolUnitId === soldier.id) old.patrolUnitId = null;
  const escort = soldier.escortId ? s.actorIndex.get(soldier.escortId) : undefined;
  // These duties belonged to the former vehicle; left standing, they would keep him busy with a
  // machine that is no longer his.
  soldier.patrolJob = null;
  soldier.coverVehicleId = null;
  soldier.machinePatrol = null;
  soldier.machineRouteAt = 0;
  soldier.jumpHeight = 0;
  soldier.escortRejoin = Boolean(escort?.alive);
  if (escort?.alive) joinEscort(s, soldier, escort);
}

/**
 * Writes the soldier's new place wherever it is remembered: his station, his joint home, his slot
 * in the formation and the goal to which he returns. If one were forgotten, he would later walk
 * back to the lost vehicle's place.
 */
function joinEscort(s: BattleState, soldier: Actor, escort: Actor): void {
  // The `true` asks for the place beside the vehicle's goal, which is where he is to stand in the
  // end. The route further down asks without it and leads to where the vehicle is now.
  const { x, y } = escortPoint(soldier, escort, true);
  const f = formationOf(s, soldier);
  soldier.formationStation = { x, y };
  if (soldier.jointHome) soldier.jointHome = { x, y };
  // Slots belong to formations, so the computer's soldiers are left out; the result is then false
  // and no slot is written.
  const slot = !isComputers(s, soldier) && f?.stationSlots?.find((entry) => entry.unitId === soldier.id);
  if (slot) {
    slot.x = x;
    slot.y = y;
  }
  // A soldier who is evading finishes his escape first and goes to the new place afterwards. A
  // route given now would break the escape off.
  if (soldier.reaction) soldier.reaction.resumeGoal = { x, y };
  else if (!hasJob(soldier) && !isFighting(s, soldier)) {
    // Soldiers with a job or in a fight do not get here; they keep their present goal, with
    // `escortRejoin` still set. The last argument is true when the formation is rushing.
    routeTo(s, soldier, escortPoint(soldier, escort), f?.task === 'rush');
  }
}

/**
 * A man with one of these tasks is not called away to his new vehicle.
 */
function hasJob(a: Actor): boolean {
  return Boolean(a.demolition || a.armorAssault || a.bombRun);
}
