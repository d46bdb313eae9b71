import type { Actor, BattleState } from '../../records/battleTypes';
import { distance } from '../distances';

/** Whoever hasn't come this much nearer to the end of his route in so many seconds is held up by the others. */
const PROGRESS = 40;
const PROGRESS_SECONDS = 4;
/** A way that is so much longer is another one, and no detour round somebody. */
const OTHER_WAY = 120;
/** A new way only counts as progress for somebody who gets on, or has rested meanwhile. */
const SLOW = 5;
const REST = 15;

/** `toWaypoint` is how far the actor has to go to the next waypoint of his route. */
export function noteProgress(s: BattleState, a: Actor, toWaypoint: number): void {
  const left = wayLeft(a, toWaypoint);
  const before = a.physicsProgressDistance ?? Number.POSITIVE_INFINITY;
  if (left > before - PROGRESS && left < before + OTHER_WAY) return;
  a.physicsProgressDistance = left;
  const since = s.elapsed - (a.physicsProgressAt ?? Number.NEGATIVE_INFINITY);
  if (since > REST || (a.currentSpeed ?? 0) >= SLOW) a.physicsProgressAt = s.elapsed;
}

function wayLeft({ path, pathIndex }: Actor, toWaypoint: number): number {
  let left = toWaypoint;
  for (let i = pathIndex + 1; i < path.length; i++) left += distance(path[i - 1], path[i]);
  return left;
}

/**
 * Whether the actor squeezes past the others until he has got on: nobody blocks the way of a whole army. Whoever
 * drives out of a barracks doesn't wait for those who rest there either.
 */
export function squeezesPast(s: BattleState, a: Actor): boolean {
  if (a.barracksExit) return true;
  return a.physicsProgressAt !== undefined && s.elapsed - a.physicsProgressAt > PROGRESS_SECONDS;
}
