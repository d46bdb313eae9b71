import { cancelTactic } from '../../ai/strategy/contactTactics';
import type { Actor, BattleState, Formation, Point } from '../../records/battleTypes';
import { isWithin, squaredDistance } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { emit } from '../events/eventLog';
import { isTravelling } from '../motion/journey';
import { reachablePlace, routeTo } from '../motion/routeRequests';
import { formationMembers } from '../state/forces';
import { assignFormation } from '../stations/formationStations';
import { commandCenter } from '../stations/stationPlacement';
import { enterStage } from './contactCycle';

/** A member this near to its station has reached it: at the destination, and at a bend of the route. */
const ARRIVED = 85;
const PASSED = 65;
/** Seconds between two attempts to get a stranded member going. */
const RETRY = 3;

/** When a stranded member may ask for its way again. Not saved: after a restore it just asks at once. */
export const retryAt = new WeakMap<Actor, number>();

/** Turns a formation that has reached its goal, or the next bend of its route, to what comes next. */
export function settleFormation(s: BattleState, f: Formation, c: Point): void {
  const { goal, stationOrigin: origin } = f;
  // Stations around another point belong to a detour of its tactics: only the order itself can be fulfilled.
  if (f.hold || !goal || (origin && !isWithin(origin, goal, 1))) return;
  const members = formationMembers(s, f);
  if (members.length === 0) return;
  const keepsStations = Boolean(f.placedMarch) && f.task !== 'defend' && f.shape === f.orderShape;
  if (f.marchRoute) {
    const { points, index } = f.marchRoute;
    const final = index >= points.length - 1;
    if (!marchProgress(s, f, members, final)) return;
    if (!final) {
      f.marchRoute.index = index + 1;
      f.goal = commandCenter(points[index + 1]);
      assignFormation(s, f);
      return;
    }
  } else if (!hasArrived(s, f, members, goal, c, keepsStations)) return;
  holdGoal(s, f, goal, members, keepsStations);
}

/** Sends everybody to his station who stands idle elsewhere: a tactic that holds its ground calls nobody anew. */
export function callStragglers(s: BattleState, f: Formation): void {
  for (const u of formationMembers(s, f)) if (!isTravelling(u) && !isAtStation(s, u)) callBack(s, f, u);
}

function hasArrived(
  s: BattleState,
  f: Formation,
  members: readonly Actor[],
  goal: Point,
  center: Point,
  keepsStations: boolean,
): boolean {
  let settled = 0;
  let atStations = true;
  for (const u of members) {
    if (u.reaction?.hazard || u.commandHazardWaiting) return false;
    const travels = isTravelling(u);
    if (!travels && !u.blocked) settled++;
    if (travels && !atStations) continue;
    const isThere = isAtStation(s, u);
    atStations &&= isThere && !u.reaction;
    if (!travels && !isThere) callBack(s, f, u);
  }
  if (atStations && settled >= members.length * 0.9) return true;
  return !keepsStations && squaredDistance(center, goal) < 45 * 45;
}

/**
 * Who has joined another vehicle on the way stands where that was then. Under a direct order nobody leads him on, and
 * his formation would wait for him for ever.
 */
function callBack(s: BattleState, f: Formation, u: Actor): void {
  if (u.commandActive && u.formationStation && !isElsewhere(u)) sendAfter(s, f, u, u.formationStation);
}

/** A station over the edge of the field, or in a barracks, counts as reached from the place nearest to it. */
function isAtStation(s: BattleState, u: Actor): boolean {
  const station = u.formationStation;
  if (!station) return false;
  return isWithin(u, station, ARRIVED) || isWithin(u, reachablePlace(s, u, station), ARRIVED);
}

function holdGoal(s: BattleState, f: Formation, goal: Point, members: Actor[], keepsStations: boolean): void {
  f.marchRoute = null;
  cancelTactic(f);
  f.shape = f.orderShape;
  f.task = 'defend';
  f.hold = true;
  enterStage(s, f, 'defend_hold');
  f.defenseAnchor = { x: goal.x, y: goal.y };
  if (f.orderFacing != null) f.defenseFacing = f.orderFacing;
  f.lastContact = null;
  if (keepsStations) {
    f.stationDefending = true;
    for (const u of members) {
      u.commandActive = Boolean(f.personalControl);
      u.stage = 'defend_hold';
    }
  } else {
    assignFormation(s, f, f.defenseAnchor);
  }
  emit(s, 'formation_arrived');
}

/**
 * Whether a formation on a drawn route may go on to the next point or, at the last one, has arrived. A few
 * members who fell behind don't hold up the column.
 */
export function marchProgress(s: BattleState, f: Formation, members: Actor[], final: boolean): boolean {
  const reach = final ? ARRIVED : PASSED;
  let counted = 0;
  let near = 0;
  let settled = 0;
  let offX = 0;
  let offY = 0;
  for (const u of members) {
    const station = u.formationStation;
    if (!station || isElsewhere(u)) continue;
    const dx = u.x - station.x;
    const dy = u.y - station.y;
    const close = dx * dx + dy * dy <= reach * reach;
    counted++;
    offX += dx;
    offY += dy;
    if (close) near++;
    if (!isTravelling(u)) {
      if (close) settled++;
      else sendAfter(s, f, u, station);
    }
  }
  const total = members.length;
  if (final) return settled >= total * 0.9;
  return near >= total * 0.75 || (counted >= total * 0.75 && Math.hypot(offX, offY) <= PASSED * counted);
}

/** Whether the member has something else to do than to march. */
function isElsewhere(u: Actor): boolean {
  return Boolean(
    u.reaction ||
      u.commandHazardWaiting ||
      u.battleSupport ||
      u.demolition ||
      u.armorAssault ||
      u.bombRun ||
      u.barracksExit,
  );
}

function sendAfter(s: BattleState, f: Formation, u: Actor, station: Point): void {
  if (!due(s.elapsed, retryAt.get(u))) return;
  retryAt.set(u, s.elapsed + RETRY);
  routeTo(s, u, station, f.task === 'rush' || f.stage === 'defend_move');
  u.formationStation = { x: u.goal.x, y: u.goal.y };
}
