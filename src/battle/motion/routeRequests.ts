import { hazardObstacles } from '../../ai/danger/hazards';
import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { constrain } from '../../rules/battlefield/battlefieldOutline';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { segmentPassable } from '../../rules/battlefield/passability';
import { standingPlace } from '../../rules/battlefield/standingPlace';
import { segmentClear } from '../../rules/battlefield/zoneFootprints';
import { clamp } from '../../rules/clamp';
import { isWithin } from '../../rules/distances';
import { BASES } from '../state/battleTables';
import { shunsBattle } from './avoidList';
import {
  BARRACKS_RADIUS,
  directWaypoints,
  isForbidden,
  pointOnSideOf,
  squaredDistanceToSegment,
  storms,
} from './barracksGround';
import { restingGuns } from './gunSpacing';
import { queueForPlan } from './pathQueue';
import { type RouteRules, routeRules } from './routeRules';

/** Straight routes pass dangers at this distance. */
const DANGER_PAD = 45;
/** Flyers keep this far from the edges of the map. */
const FLIGHT_MARGIN = 20;

/**
 * Sends an actor somewhere: along a straight route when the way is clear, else by way of the planning queue.
 * A request for the goal that is already being approached costs nothing, so callers may ask in every step.
 *
 * `rush` keeps the route away from known strongpoints.
 */
export function routeTo(s: BattleState, a: Actor, p?: Point | null, rush = false): void {
  requestRoute(routeRules(s), s, a, p, rush, false);
}

/** The same at once: it also interrupts a reaction to fire, and puts the actor first in the queue. */
export function redirect(s: BattleState, a: Actor, p?: Point | null, rush = false): void {
  requestRoute(routeRules(s), s, a, p, rush, true);
}

/** Asks for another way to where the actor is going. */
export function lookForWay(s: BattleState, a: Actor): void {
  (a.reaction ? redirect : routeTo)(s, a, a.goal, a.avoidVision);
}

/** Where an actor ends up that is sent to a point. */
export function reachablePlace(s: BattleState, a: Actor, p: Point): Point {
  const point = outsideBarracks(routeRules(s), s, a, constrain(p));
  return a.flying ? keptFromEdges(point, FLIGHT_MARGIN) : standingPoint(s, a, point);
}

export function requestRoute(
  rules: RouteRules,
  s: BattleState,
  a: Actor,
  p: Point | null | undefined,
  rush: boolean,
  urgent: boolean,
): void {
  if (a.alive === false) return;
  const asked = constrain(p ?? a.formationStation ?? a.goal ?? a);
  const point = outsideBarracks(rules, s, a, besideLaboratory(s, a, asked));
  if (a.reaction && !urgent) {
    rules.duringReaction(a.reaction, point, rush);
    return;
  }
  if (a.flying) {
    flyTo(a, point);
    return;
  }
  const end = standingPoint(s, a, point);
  if (!urgent && isUnderway(a, end, rush)) return;

  headFor(a, end);
  a.avoidVision = rush;
  if (rules.neverPlans(s)) {
    followRoute(a, rules.barracksOpen(s) ? [{ x: end.x, y: end.y }] : directWaypoints(a, end));
    s.queued.delete(a.id);
  } else if (straightWayIsOpen(rules, s, a, rush)) {
    followRoute(a, [{ x: end.x, y: end.y }]);
  } else {
    queueForPlan(s, a, urgent);
  }
}

/** Engineers work beside their laboratory, not in it. */
function besideLaboratory(s: BattleState, a: Actor, point: Point & { id?: string }): Point {
  if (a.type !== 'engineer') return point;
  for (const lab of s.research) {
    const own = lab.engineer?.id === a.id && isWithin(point, lab, 35);
    if (own || lab.id === point.id) return pointOnSideOf(a, lab, 55);
  }
  return point;
}

function outsideBarracks(rules: RouteRules, s: BattleState, a: Actor, point: Point): Point {
  let goal = point;
  for (const base of BASES) {
    if (!isWithin(goal, base, 220) || storms(a, base)) continue;
    if (rules.barracksOpen(s) || isForbidden(a, base)) goal = pointOnSideOf(a, base, 225);
  }
  return goal;
}

/** On the way to another place he is patient with the others again: it may be further off than the last one. */
function headFor(a: Actor, { x, y }: Point): void {
  if (a.goal?.x !== x || a.goal.y !== y) a.physicsProgressDistance = Number.POSITIVE_INFINITY;
  a.goal = { x, y };
}

function flyTo(a: Actor, point: Point): void {
  headFor(a, keptFromEdges(point, FLIGHT_MARGIN));
  a.path = [{ x: a.goal.x, y: a.goal.y }];
  a.pathIndex = 0;
  a.needsPath = false;
  a.blocked = false;
}

/** Where the actor can stand: the point itself, or passable ground near it. */
function standingPoint(s: BattleState, a: Actor, point: Point): Point {
  if (s.collisionMode === 'none') return keptFromEdges(point, 2);
  return s.physicsRuntime.freePlace(s, a, standingPlace(point, movementProfile(a)));
}

function keptFromEdges(point: Point, margin: number): Point {
  return { x: clamp(point.x, margin, WIDTH - margin), y: clamp(point.y, margin, HEIGHT - margin) };
}

/** Whether the actor is on its way to this very point, or already there. */
function isUnderway(a: Actor, end: Point, rush: boolean): boolean {
  if (a.blocked || Boolean(a.avoidVision) !== rush || !a.goal || !isWithin(a.goal, end, 0.1)) return false;
  return a.needsPath || a.pathIndex < a.path.length || isWithin(a, end, 2);
}

function straightWayIsOpen(rules: RouteRules, s: BattleState, a: Actor, rush: boolean): boolean {
  const end = a.goal;
  if (!rules.barracksOpen(s)) {
    for (const base of BASES) {
      if (!isForbidden(a, base)) continue;
      if (squaredDistanceToSegment(base, a, end) < BARRACKS_RADIUS * BARRACKS_RADIUS) return false;
    }
  }
  if (shunsBattle(s, a)) return false;
  if (rush) {
    for (const contact of s.contacts) {
      if (contact.active && contact.known && !segmentClear(a, end, contact, DANGER_PAD)) return false;
    }
  }
  if (s.collisionMode !== 'none' && !segmentPassable(a, end, movementProfile(a))) return false;
  for (const zone of hazardObstacles(s, a)) {
    if (!segmentClear(a, end, zone, DANGER_PAD)) return false;
  }
  for (const zone of restingGuns(s, a)) if (!segmentClear(a, end, zone)) return false;
  return s.physicsRuntime.routeClear(s, a, end);
}

function followRoute(a: Actor, path: Point[]): void {
  a.path = path;
  a.pathIndex = 0;
  a.needsPath = false;
  a.blocked = false;
  a.commandRoute = false;
  a.tacticalRoute = false;
}
