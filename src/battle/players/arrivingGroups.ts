/*
 * Leads each incoming formation of the right side towards a host and merges it once it is close
 * enough. The living units are grouped once, and this map is kept up to date while the waves are
 * handled in turn, so a later wave already sees the members that an earlier one brought. A wave
 * without living units is dissolved, and one still under way gets a new course only when its host
 * has moved noticeably.
 */
import type { Actor, BattleState, Formation, OwnerId, Point } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { middleOf, squaredDistance } from '../../rules/distances';
import { COURSE_TOLERANCE, MERGE_DISTANCE, settleReinforcementJoining } from '../reinforcement/joinFormation';
import { fillReinforcementSlots } from '../reinforcement/placeArrivals';
import { livingByFormation } from '../squads/livingByFormation';
import { assignFormation } from '../stations/formationStations';

/** The living members of the right side's formations by formation id. */
type Groups = Map<string, Actor[]>;

/** Brings the right side's waves to the formations of their owners. */
export function joinArrivals(s: BattleState, view: BattleState): void {
  const groups = livingByFormation(s.enemies);
  for (const arriving of view.formations.filter((f) => f.incoming)) {
    const members = groups.get(arriving.id);
    if (members) follow(view, arriving, members, groups);
    else disband(view, arriving);
  }
  // Assigned after the loop, because disband replaces the list instead of changing it.
  s.networkEnemyFormations = view.formations;
  if (s.enemies.some((u) => u.reinforcementJoining && u.alive !== false)) {
    settleReinforcementJoining(view);
  }
}

function follow(view: BattleState, arriving: Formation, members: Actor[], groups: Groups): void {
  const target = recipient(view, arriving, arriving.networkOwner ?? members[0].networkOwner, groups);
  // A wave without a host, or without a living vehicle, is left as it is.
  if (!target || !members.some((u) => u.type === 'vehicle')) return;
  arriving.reinforcementTargetId = target.id;
  const hosts = groups.get(target.id);
  const center = centerOf(target, hosts);
  const distance = squaredDistance(centerOf(arriving, members), center);
  // A host with no living members has nobody to meet, so the wave takes its place at once,
  // whatever the distance.
  if (!hosts || distance < MERGE_DISTANCE * MERGE_DISTANCE) {
    for (const u of members) {
      u.formationId = target.id;
      u.reinforcementJoining = false;
    }
    // The members now count under the host, whose centre and strength the next wave reads from
    // here.
    groups.delete(arriving.id);
    groups.set(target.id, hosts ? hosts.concat(members) : members);
    disband(view, arriving);
    fillReinforcementSlots(view, target, members);
  } else if (!arriving.goal || squaredDistance(arriving.goal, center) > COURSE_TOLERANCE * COURSE_TOLERANCE) {
    // Small movements of the host stay within the tolerance and do not cause the stations to be
    // assigned again.
    arriving.goal = center;
    assignFormation(view, arriving);
  }
}

/**
 * The formation that the group set out for while that lives, else the first of its owner's that does. His main one has
 * lost its number with its last vehicle, and the group takes its place.
 */
function recipient(
  view: BattleState,
  arriving: Formation,
  owner: OwnerId,
  groups: Groups,
): Formation | undefined {
  const candidates = view.formations.filter((f) => {
    if (f.era !== arriving.era || f.incoming || f.orphan || f.officerId || !(f.number || f.main))
      return false;
    // A wave without an owner may join any candidate. Otherwise the formation or one of its living
    // units must belong to the same owner.
    return !owner || f.networkOwner === owner || groups.get(f.id)?.some((u) => u.networkOwner === owner);
  });
  const target = candidates.find((f) => f.id === arriving.reinforcementTargetId);
  // Keeping the earlier host while it lives stops the wave from changing course between
  // formations.
  if (target && groups.get(target.id)?.some((u) => u.era === arriving.era)) return target;
  let first: Formation | undefined;
  for (const f of candidates) {
    // The lowest number wins among the living, and a missing number counts as 0.
    if (groups.has(f.id) && (!first || (f.number ?? 0) < (first.number ?? 0))) first = f;
  }
  // Reached with a fallback only when no candidate has living units: the main one first, then
  // whichever is listed first.
  return first ?? candidates.find((f) => f.main) ?? candidates[0];
}

function centerOf(f: Formation, members: readonly Actor[] = []): Point {
  // Without members the goal stands in for the centre, as a copy, and without a goal the middle of
  // the map.
  return middleOf(members) ?? (f.goal ? { ...f.goal } : { x: WIDTH / 2, y: HEIGHT / 2 });
}

function disband(view: BattleState, arriving: Formation): void {
  view.formations = view.formations.filter((f) => f !== arriving);
}
