/*
 * Takes an actor one step along its path: it either moves on to the next waypoint or proposes a
 * point towards the steered target. Facing and point travel to takeStep in shared objects, so they
 * must be written afresh before that call.
 */
import type { Actor, BattleState } from '../../records/battleTypes';
import { facing, proposed, takeStep } from './groundStep';
import { hasPassed } from './journey';
import { marchRate } from './marchRate';
import { groundUnder } from './terrainSamples';

/** People and machines on legs turn at once and walk straight. */
export function walk(s: BattleState, a: Actor, dt: number): void {
  if (!a.alive || a.blocked || a.pathIndex >= a.path.length) return;
  const waypoint = a.path[a.pathIndex];
  let dx = waypoint.x - a.x;
  let dy = waypoint.y - a.y;
  // Passing a waypoint uses up the turn; walking resumes with the next call.
  if (hasPassed(s, a, dx * dx + dy * dy, 1)) {
    a.pathIndex++;
    return;
  }
  const target = s.physicsRuntime.steer(s, a, waypoint);
  dx = target.x - a.x;
  dy = target.y - a.y;
  const distance = Math.sqrt(dx * dx + dy * dy);
  const heading = Math.atan2(dy, dx);
  a.heading = heading;
  facing.cos = Math.cos(heading);
  facing.sin = Math.sin(heading);
  // Never longer than the way left, so he doesn't overshoot the target.
  const length = Math.min(distance, marchRate(s, a, groundUnder(a), facing) * dt);
  // A target right under the actor would otherwise divide zero by zero.
  const share = distance > 0 ? length / distance : 0;
  proposed.x = a.x + dx * share;
  proposed.y = a.y + dy * share;
  takeStep(s, a, dt);
}
