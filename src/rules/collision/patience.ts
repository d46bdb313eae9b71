import type { Actor, BattleState, Point } from '../../records/battleTypes';

/** Whoever hasn't come this much nearer to his waypoint in so many seconds is held up by the others. */
const PROGRESS = 40;
const PATIENCE = 4;
/** A new waypoint only counts as progress for somebody who gets on, or has rested meanwhile. */
const SLOW = 5;
const REST = 15;

/** Called while `localSteering` still tells for which waypoint the actor was steered last. */
export function noteProgress(s: BattleState, a: Actor, p: Point, toWaypoint: number): void {
  const last = a.localSteering;
  const isNew = !last || last.px !== p.x || last.py !== p.y;
  if (!isNew && toWaypoint > (a.physicsProgressDistance ?? 0) - PROGRESS) return;
  a.physicsProgressDistance = toWaypoint;
  const since = s.elapsed - (a.physicsProgressAt ?? Number.NEGATIVE_INFINITY);
  if (!isNew || since > REST || (a.currentSpeed ?? 0) >= SLOW) a.physicsProgressAt = s.elapsed;
}

/**
 * Whether the actor squeezes past the others until he has got on: nobody blocks the way of a whole army. Whoever
 * drives out of a barracks doesn't wait for those who rest there either.
 */
export function squeezesPast(s: BattleState, a: Actor): boolean {
  if (a.barracksExit) return true;
  return a.physicsProgressAt !== undefined && s.elapsed - a.physicsProgressAt > PATIENCE;
}
