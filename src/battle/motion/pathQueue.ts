import type { Actor, BattleState, Point } from '../../records/battleTypes';
import type { MovementType, RoutePlan } from '../../records/navigatorTypes';
import { routeInside } from '../../rules/battlefield/battlefieldOutline';
import { clearOfBuildings } from '../../rules/battlefield/buildingMargins';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { segmentPassable } from '../../rules/battlefield/passability';
import { isWithin } from '../../rules/distances';
import { noise } from '../../rules/formations/stableNoise';
import { reasonOf } from '../../rules/reasonOf';
import { avoidList } from './avoidList';
import { directWaypoints, roundBarracks } from './barracksGround';
import { clearOfGuns } from './gunSpacing';
import { isGun } from './movementKinds';
import { planningClock } from './planningClock';
import { type RouteRules, routeRules } from './routeRules';

/** Milliseconds that a step may spend on planning. At least one plan is made, however long it takes. */
const PLANNING_TIME = 3;
/** Ordinary plans spread over this many seconds, so that a formation doesn't plan all at once. */
const SPREAD = 0.8;

/** Makes the routes that actors wait for, as many as the step has time for. */
export function processPaths(s: BattleState, budget = 64): void {
  workQueue(routeRules(s), s, budget);
}

export function queueForPlan(s: BattleState, a: Actor, urgent: boolean): void {
  if (urgent || a.commandRoute) {
    a.routeReadyAt = s.elapsed;
  } else if (!a.needsPath && s.phase === 'running') {
    a.routeReadyAt = s.elapsed + noise(a.id, s.sequence + Math.floor(s.elapsed * 2)) * SPREAD;
  }
  a.needsPath = true;
  a.blocked = false;
  if (urgent) {
    a.path = [];
    a.pathIndex = 0;
    putFirst(s, a.id);
  } else if (!s.queued.has(a.id)) {
    s.planQueue.push(a.id);
  }
  s.queued.add(a.id);
}

/** A new list: on a view of the battle it must stay the view's own until it is copied back. */
function putFirst(s: BattleState, id: string): void {
  const queue = s.planQueue;
  s.planQueue = [id].concat(queue.includes(id) ? queue.filter((other) => other !== id) : queue);
}

export function workQueue(rules: RouteRules, s: BattleState, budget: number): void {
  const queue = s.planQueue;
  if (queue.length === 0) return;
  if (rules.neverPlans(s)) {
    routeEverybody(rules, s);
    return;
  }
  const deadline = planningClock.now() + PLANNING_TIME;
  const present = queue.length;
  let visited = 0;
  let waiting = 0;
  let planned = 0;
  let inTime = true;
  try {
    while (visited < present && planned < budget && inTime) {
      const id = queue[visited++];
      const a = s.actorIndex.get(id);
      if (a && isWaiting(a) && s.elapsed < (a.routeReadyAt ?? 0)) {
        queue[waiting++] = id;
        s.queued.add(id);
        continue;
      }
      s.queued.delete(id);
      if (!a || !isWaiting(a)) continue;
      planned++;
      planRoute(rules, s, a);
      inTime = planningClock.now() <= deadline;
    }
  } finally {
    putWaitingLast(queue, waiting, visited);
  }
}

/** Whether the entry of the queue still counts. */
function isWaiting(a: Actor): boolean {
  if (!a.needsPath) return false;
  if (a.alive && a.goal && Number.isFinite(a.goal.x) && Number.isFinite(a.goal.y)) return true;
  a.needsPath = false;
  a.commandRoute = false;
  return false;
}

/**
 * The visited entries at the head of the queue go, except those that aren't ready yet: these were gathered in
 * its first places and move to the end. The list stays the same one, and is never shifted entry by entry.
 */
function putWaitingLast(queue: string[], waiting: number, visited: number): void {
  if (visited === queue.length) {
    queue.length = waiting;
    return;
  }
  const head = queue.splice(0, visited);
  for (let i = 0; i < waiting; i++) queue.push(head[i]);
}

function routeEverybody(rules: RouteRules, s: BattleState): void {
  for (const id of s.planQueue) {
    const a = s.actorIndex.get(id);
    if (!a?.alive || !a.goal) continue;
    a.path = rules.barracksOpen(s) ? [{ x: a.goal.x, y: a.goal.y }] : directWaypoints(a, a.goal);
    a.pathIndex = 0;
    a.needsPath = false;
    a.blocked = false;
  }
  s.planQueue.length = 0;
  s.queued.clear();
}

function planRoute(rules: RouteRules, s: BattleState, a: Actor): void {
  const { goal } = a;
  const type = s.collisionMode === 'none' ? 'ghost' : movementProfile(a);
  const barracksOpen = rules.barracksOpen(s);
  const avoid = avoidList(s, a, barracksOpen);
  const from = startOf(s, a, type);
  let route: RoutePlan;
  try {
    route = rules.plan(s, from, goal, type, avoid);
  } catch (cause) {
    // Left waiting, the actor would never ask again.
    a.needsPath = false;
    a.blocked = true;
    throw new Error(planningFailure(a, cause), { cause });
  }
  a.path = routeInside(route.points);
  if (!barracksOpen) a.path = roundBarracks(a, a.path);
  a.tacticalRoute = avoid.length > 0;
  if (from !== a) a.path.unshift(from);
  else if (isGun(a)) skipFirstSteps(a, type);
  // A way round ground under fire names the goal as its end, though its last point lies beside it.
  const end = a.path.at(-1) ?? route.end;
  if (route.reachable && canGoOnFrom(s, a, end, type)) a.path.push({ x: goal.x, y: goal.y });
  a.pathIndex = 0;
  a.needsPath = false;
  a.commandRoute = false;
  a.blocked = !route.reachable;
}

/** Whoever was in a building when its walls began to count, or stands right at one, steps out of there first. */
function startOf(s: BattleState, a: Actor, type: MovementType): Point {
  const outside = type === 'ghost' ? a : clearOfBuildings(a);
  return outside === a ? clearOfGuns(s, a) : outside;
}

function planningFailure(a: Actor, cause: unknown): string {
  const message = reasonOf(cause);
  return `${message} | ${a.id} ${a.type} from ${a.x},${a.y} to ${a.goal.x},${a.goal.y}`;
}

/** A gun that starts off with a step aside turns on the spot for it: better none than a short one. */
function skipFirstSteps(a: Actor, type: MovementType): void {
  const { path } = a;
  while (path.length > 1) {
    if (!isWithin(a, path[0], 32) || !segmentPassable(a, path[1], type)) return;
    path.shift();
  }
}

/** Plans end at the centre of a cell; the last bit to the goal itself is straight. */
function canGoOnFrom(s: BattleState, a: Actor, end: Point, type: MovementType): boolean {
  return (
    !isWithin(a.goal, end, 1) &&
    segmentPassable(end, a.goal, type) &&
    s.physicsRuntime.routeClear(s, a, a.goal)
  );
}
