/*
 * Applies one order to one formation: it clears what the formation and its units were doing,
 * stores the new shape, route and task, and then has the stations assigned. The steps build on
 * each other, because the task depends on whether the formation holds, and the goal on the route
 * that was just stored. Orders from a player, from an officer and from the opening share this path
 * and differ in a few flags.
 */
import { cancelTactic } from '../../ai/strategy/contactTactics';
import type {
  BattleState,
  Formation,
  FormationOrder,
  FormationOrderResult,
  Point,
} from '../../records/battleTypes';
import { emit } from '../events/eventLog';
import { openingFacing } from '../opening/openingOrder';
import { endMerge } from '../state/endMerge';
import { centroid } from '../state/forces';
import { assignFormation } from '../stations/formationStations';
import { forgetMarchSlots } from '../stations/marchSlots';
import { commandCenter, presentArrangement } from '../stations/stationPlacement';
import { readyForOrder } from './readyForOrder';

/** An order to a point this close to a formation means: hold where you are. */
export const HOLD_REACH = 85;

/** Carries out an order for one of its formations. */
export function orderFormation(
  s: BattleState,
  f: Formation,
  point: Point,
  order: FormationOrder,
): FormationOrderResult {
  const route = order.route?.length ? order.route : null;
  const opening = order.opening === true;
  if (!order.officer) takeBack(s, f);
  const from = centroid(s, f);
  // A goal 60 to the side and 60 down is about 84.9 away, so it still means hold. A route or an
  // opening order is marched even when it ends this close.
  const near = !route && !opening && Math.hypot(point.x - from.x, point.y - from.y) <= HOLD_REACH;
  for (const u of s.units) if (u.formationId === f.id) readyForOrder(s, u);
  f.jointSector = null;
  f.evading = false;
  f.evasionGoal = null;

  f.orderTask = order.command ?? 'rush';
  f.openingOrder = opening;
  f.placedMarch = !near && !order.officer && !opening && f.orderTask !== 'defend';
  takeShape(s, f, order);
  // With personal profiles the order gets a new revision, counted from 0, and the tactic under way
  // is cancelled.
  if (s.personalProfiles) {
    f.personalOrderRevision = (f.personalOrderRevision ?? 0) + 1;
    cancelTactic(f);
  }
  // Must be set before setTask, which reads hold to choose the task and the stage.
  f.hold = near;
  f.nearTarget = near;
  followRoute(f, route);
  // A formation that holds takes its own centre as goal, not the tapped point. One on a route
  // heads for the current waypoint, which may be in the middle of the route.
  setTask(s, f, near ? from : commandCenter(f.marchRoute?.points[f.marchRoute.index] ?? point));
  forgetMarchSlots(f);
  assignFormation(s, f);
  const result = { near, command: f.task, option: f.shape };
  emit(s, 'formation_goal', result);
  return { id: f.id, ...result };
}

/** A player's own order ends a pending merge and the computer's planning. */
function takeBack(s: BattleState, f: Formation): void {
  endMerge(s, f);
  f.officerAI = false;
  f.officerTactics = null;
  f.officerIntent = null;
}

function takeShape(s: BattleState, f: Formation, order: FormationOrder): void {
  const { heading, orderId } = order;
  f.orderShape = order.shape ?? s.marchShape;
  f.arrivalShape = f.orderShape;
  if (order.opening) f.orderFacing = openingFacing(f);
  else f.orderFacing = heading !== undefined && Number.isFinite(heading) ? heading : 0;
  f.pocketScale = order.pocketScale ?? 1;
  // An edit of the same draft keeps the arrangement of its first commit.
  if (orderId == null || orderId !== f.placementId) {
    // Only 保持 records how the units stand now; any other shape drops an arrangement held before.
    f.heldOffsets = f.orderShape === '保持' ? presentArrangement(s, f) : null;
  }
  f.placementId = orderId ?? null;
}

/** The same route again, as after a change of facing, keeps its progress. */
function followRoute(f: Formation, route: readonly Point[] | null): void {
  if (!route) {
    f.marchRoute = null;
    return;
  }
  const current = f.marchRoute?.points;
  const same =
    current?.length === route.length && current.every((p, i) => p.x === route[i].x && p.y === route[i].y);
  // A different length or a single moved point starts the route again at index 0. The points are
  // copied, so later changes to the order's own list do not reach the formation.
  if (!same) f.marchRoute = { points: route.map(({ x, y }) => ({ x, y })), index: 0 };
}

function setTask(s: BattleState, f: Formation, goal: Point): void {
  f.goal = goal;
  f.explicit = true;
  f.task = f.hold ? 'defend' : f.orderTask;
  f.shape = f.orderShape;
  // Holding wins over the command: a rush to a near point becomes task defend with stage
  // defend_hold. A defend order further away gets defend_move, and a rush further away simply
  // rush.
  f.stage = f.hold ? 'defend_hold' : f.task === 'defend' ? 'defend_move' : f.task;
  f.stageTime = s.elapsed;
  f.lastContact = null;
  f.defenseAnchor = f.task === 'defend' ? { ...goal } : null;
  f.defenseFacing = f.orderFacing;
}
