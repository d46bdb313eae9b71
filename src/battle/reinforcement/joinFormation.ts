import type { Actor, BattleState, Era, Formation, OwnerId, Point } from '../../records/battleTypes';
import { squaredDistance } from '../../rules/distances';
import { emit } from '../events/eventLog';
import { routeTo } from '../motion/routeRequests';
import { ensureEra, noteCount } from '../opening/formationGroups';
import { activeFormations, centroid, livingMembers } from '../state/forces';
import { carriesOrder } from '../state/orderInForce';
import { assignFormation } from '../stations/formationStations';
import { fillReinforcementSlots } from './placeArrivals';

/** An arriving group merges when it has come this close to its formation. */
export const MERGE_DISTANCE = 200;
/** It changes course when the formation has moved on this far. */
export const COURSE_TOLERANCE = 100;

/**
 * The formation that a wave joins: the one it set out for while that lives, else the lowest number alive. Where
 * several players command, only formations of the wave's own player count: nobody could get his units back.
 */
export function reinforcementRecipient(
  s: BattleState,
  groupEra: Era,
  targetId?: string | null,
  owner?: OwnerId,
): Formation | undefined {
  const free = activeFormations(s, groupEra).filter((f) => {
    return !f.orphan && !f.officerId && (!owner || f.networkOwner === owner);
  });
  const manned = free.filter((f) => s.units.some((u) => u.alive && u.formationId === f.id));
  const target = manned.find((f) => f.id === targetId);
  if (target) return target;
  let first: Formation | undefined;
  for (const f of manned) if (!first || numberOf(f) < numberOf(first)) first = f;
  return first ?? free.find((f) => f.main);
}

/** Arriving groups follow their formations and merge with them. */
export function updateReinforcementJoining(s: BattleState): void {
  for (const group of s.formations.filter((f) => f.incoming)) {
    ensureEra(s, group.era);
    followRecipient(s, group);
  }
  settleReinforcementJoining(s);
}

/** Arrivals who have caught up become settled members; those without a station are offered one again. */
export function settleReinforcementJoining(s: BattleState): void {
  const joining = s.units.filter((u) => u.alive && (u.reinforcementJoining || u.joiningNeedsSlot));
  if (joining.length === 0) return;
  for (const f of s.formations) {
    if (f.incoming) continue;
    const arrivals = joining.filter((u) => u.formationId === f.id);
    if (arrivals.length === 0) continue;
    fillReinforcementSlots(
      s,
      f,
      arrivals.filter((u) => u.joiningNeedsSlot),
    );
    const center = settledCenter(s, f);
    for (const u of arrivals) {
      if (u.reinforcementJoining && !u.joiningNeedsSlot && hasCaughtUp(s, u, center)) becomeMember(s, f, u);
    }
  }
}

/** The player takes an arriving group over as a formation of its own. */
export function promoteReinforcement(s: BattleState, f: Formation): boolean {
  if (!f.incoming) return false;
  const number = claimFormationNumber(s, f);
  f.incoming = false;
  for (const u of s.units) if (u.formationId === f.id) u.reinforcementJoining = false;
  noteCount(s, f.era, activeFormations(s, f.era).length);
  emit(s, 'reinforcement_promoted', { number });
  return true;
}

/** Sees to it that a regiment that waits for its player's word has a number, and none that an earlier one has. */
export function keepNumbered(s: BattleState, f: Formation): void {
  if (f.incoming || f.officerId) return;
  const holder = s.formations.find((peer) => {
    return peer === f || (peer.number === f.number && isPeer(peer, f) && livingMembers(s, peer).length > 0);
  });
  if (!f.number || holder !== f) claimFormationNumber(s, f);
}

/** Gives a formation the lowest number that no living formation beside it has. */
export function claimFormationNumber(s: BattleState, f: Formation): number {
  const peers = (s.commandAllFormations ?? s.formations).filter((peer) => isPeer(peer, f));
  let number = 1;
  for (;;) {
    const holders = peers.filter((peer) => peer.number === number);
    if (!holders.some((peer) => livingMembers(s, peer).length > 0)) {
      for (const holder of holders) holder.number = null;
      f.number = number;
      return number;
    }
    number++;
  }
}

function numberOf(f: Formation): number {
  return f.number ?? Number.POSITIVE_INFINITY;
}

function followRecipient(s: BattleState, group: Formation): void {
  const members = livingMembers(s, group);
  if (members.length === 0) {
    s.formations = s.formations.filter((f) => f !== group);
    return;
  }
  const recipient = reinforcementRecipient(s, group.era, group.reinforcementTargetId, group.networkOwner);
  if (!recipient || !members.some((u) => u.type === 'vehicle')) return;
  const center = centroid(s, recipient);
  if (livingMembers(s, recipient).length === 0 || isNear(centroid(s, group), center, MERGE_DISTANCE)) {
    merge(s, group, members, recipient);
  } else if (!group.goal || squaredDistance(group.goal, center) > COURSE_TOLERANCE ** 2) {
    group.goal = center;
    assignFormation(s, group);
  }
}

function merge(s: BattleState, group: Formation, members: Actor[], recipient: Formation): void {
  for (const u of members) {
    u.formationId = recipient.id;
    u.reinforcementJoining = false;
  }
  s.formations = s.formations.filter((f) => f !== group);
  fillReinforcementSlots(s, recipient, members);
  emit(s, 'reinforcement_merged', { formationId: recipient.id });
}

/** On an ordered march, and where one has ended, nobody leads soldiers any further: they go to their stations. */
function becomeMember(s: BattleState, f: Formation, u: Actor): void {
  u.reinforcementJoining = false;
  u.commandActive = carriesOrder(f);
  if (u.commandActive || f.hold) routeTo(s, u, u.formationStation, f.task === 'rush');
}

function settledCenter(s: BattleState, f: Formation): Point | null {
  let count = 0;
  let x = 0;
  let y = 0;
  for (const u of s.units) {
    if (u.formationId !== f.id || !u.alive || u.reinforcementJoining) continue;
    count++;
    x += u.x;
    y += u.y;
  }
  return count > 0 ? { x: x / count, y: y / count } : null;
}

function hasCaughtUp(s: BattleState, u: Actor, center: Point | null): boolean {
  if (u.type === 'infantry' && u.escortId) {
    const escort = s.actorIndex.get(u.escortId);
    if (escort?.alive && !escort.reinforcementJoining && isNear(u, escort, 100)) return true;
  }
  if (u.formationStation && isNear(u, u.formationStation, 55)) return true;
  return center !== null && isNear(u, center, 150);
}

function isPeer(peer: Formation, f: Formation): boolean {
  if (peer === f || peer.era !== f.era || peer.incoming || peer.officerId || peer.orphan) return false;
  return !f.networkOwner || peer.networkOwner === f.networkOwner;
}

function isNear(a: Point, b: Point, distance: number): boolean {
  return squaredDistance(a, b) < distance * distance;
}
