import type { Actor, BattleState } from '../../records/battleTypes';

/** Whether an actor has way left to go, or still waits for its route. */
export function isTravelling(a: Actor): boolean {
  return a.needsPath || a.pathIndex < a.path.length;
}

/** Where actors keep apart a whole squad can't meet in one point: they pass the bends of their routes at a distance. */
const PASSING_DISTANCE = 24;

/** Whether an actor at this distance from his waypoint goes on to the next, or has arrived. */
export function hasPassed(s: BattleState, a: Actor, squaredDistance: number, reach: number): boolean {
  if (squaredDistance < reach * reach) return true;
  if (s.collisionMode !== 'spatial' || a.pathIndex + 1 >= a.path.length) return false;
  if (squaredDistance >= PASSING_DISTANCE * PASSING_DISTANCE) return false;
  return s.physicsRuntime.cutsCorner(s, a, a.path[a.pathIndex], a.path[a.pathIndex + 1]);
}

/** Lets an actor stay where it is: it has no route any more, and waits for none. */
export function endJourney(s: BattleState, a: Actor): void {
  a.path = [];
  a.pathIndex = 0;
  a.needsPath = false;
  a.blocked = false;
  s.queued.delete(a.id);
  if (s.planQueue.includes(a.id)) s.planQueue = s.planQueue.filter((id) => id !== a.id);
}
