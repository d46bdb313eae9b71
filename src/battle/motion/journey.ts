import type { Actor, BattleState } from '../../records/battleTypes';

/** Whether an actor has way left to go, or still waits for its route. */
export function isTravelling(a: Actor): boolean {
  return a.needsPath || a.pathIndex < a.path.length;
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
