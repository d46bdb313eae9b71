import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { heightAt, movementFactor } from '../../rules/battlefield/groundHeight';
import { isWithin } from '../../rules/distances';
import { FLIGHT_HEIGHT } from '../../rules/weapons/weaponPose';
import { BASES } from '../state/battleTables';
import { BARRACKS_RADIUS, storms } from './barracksGround';
import { placeAt } from './groundStep';
import { redirect } from './routeRequests';

/** Seconds that an actor may spend in a barracks before it drives straight out. */
const INDOORS_SECONDS = 2;
/**
 * Within this distance of a barracks' centre an actor counts as inside; on its way out it goes a bit further. Wider
 * than the forbidden ground: where that ends nobody must be left between the two.
 */
const INSIDE_RADIUS = BARRACKS_RADIUS + 5;
const OUTSIDE_RADIUS = BARRACKS_RADIUS + 10;

const proposed: Point = { x: 0, y: 0 };

/** Drives an actor out of the barracks it was born in; true when that was its motion for this step. */
export function exitBarracks(s: BattleState, a: Actor, dt: number): boolean {
  if (s.barracksPassThrough || !a.alive || a.airborne || a.type === 'aircraft') return false;
  const base = barracksAround(a, a.barracksExit ? OUTSIDE_RADIUS : INSIDE_RADIUS);
  if (!base || storms(a, base)) {
    if (a.barracksInsideSince != null) a.barracksInsideSince = null;
    if (a.barracksExit) finishExit(s, a);
    return false;
  }
  a.barracksInsideSince ??= s.elapsed;
  if (!a.barracksExit) {
    if (s.elapsed - a.barracksInsideSince < INDOORS_SECONDS - 1e-8) return false;
    a.barracksExit = { heading: wayOut(a, base) };
  }
  driveOut(s, a, a.barracksExit.heading, dt);
  return true;
}

function barracksAround(a: Actor, radius: number): (typeof BASES)[number] | null {
  for (let i = 0; i < BASES.length; i++) {
    if (isWithin(a, BASES[i], radius)) return BASES[i];
  }
  return null;
}

function finishExit(s: BattleState, a: Actor): void {
  a.barracksExit = null;
  a.leftBarracks = true;
  if (a.goal) redirect(s, a, a.goal, a.avoidVision);
}

function wayOut(a: Actor, base: Point): number {
  const dx = a.x - base.x;
  const dy = a.y - base.y;
  if (dx * dx + dy * dy > 20 * 20) return Math.atan2(dy, dx);
  if (a.goal) {
    const gx = a.goal.x - base.x;
    const gy = a.goal.y - base.y;
    if (gx * gx + gy * gy > 220 * 220) return Math.atan2(gy, gx);
  }
  return a.team === 1 ? Math.PI : 0;
}

function driveOut(s: BattleState, a: Actor, heading: number, dt: number): void {
  const ease = a.flying ? 1 : movementFactor(a.x, a.y, heading);
  const length = (a.moveSpeed ?? 27) * (a.mobilityFactor ?? 1) * ease * dt;
  proposed.x = a.x + Math.cos(heading) * length;
  proposed.y = a.y + Math.sin(heading) * length;
  a.heading = heading;
  placeAt(s, a, proposed, dt);
  if (a.flying) a.z = heightAt(a.x, a.y) + FLIGHT_HEIGHT;
}
