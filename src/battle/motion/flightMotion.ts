import { formationPace } from '../../ai/machines/formationPace';
import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { heightAt } from '../../rules/battlefield/groundHeight';
import { isWithin } from '../../rules/distances';
import { FLIGHT_HEIGHT } from '../../rules/weapons/weaponPose';
import { BARRACKS_RADIUS, bendRound, blockingBase } from './barracksGround';
import { placeAt } from './groundStep';

/** Flyers bend round a barracks on this circle, in turns of at most 0.2. */
const BYPASS_RADIUS = 230;
const BYPASS_TURN = 0.2;

/** Written anew for every flyer, kept by nobody. */
const proposed: Point = { x: 0, y: 0 };

export function fly(s: BattleState, a: Actor, dt: number): void {
  if (!a.alive || a.pathIndex >= a.path.length) return;
  const waypoint = a.path[a.pathIndex];
  const target = s.physicsRuntime.steer(s, a, waypoint);
  const dx = target.x - a.x;
  const dy = target.y - a.y;
  const distance = Math.sqrt(dx * dx + dy * dy);
  if (distance < 1) {
    a.pathIndex++;
    return;
  }
  a.heading = Math.atan2(dy, dx);
  const share = Math.min(distance, flightRate(s, a) * dt) / distance;
  proposed.x = a.x + dx * share;
  proposed.y = a.y + dy * share;
  const base = blockingBase(s, a, proposed.x, proposed.y);
  if (base) {
    flyRound(a, base, waypoint);
    return;
  }
  placeAt(s, a, proposed, dt);
  a.z = heightAt(a.x, a.y) + FLIGHT_HEIGHT;
}

function flightRate(s: BattleState, a: Actor): number {
  const machinePace = a.modernRole ? formationPace(s, a) : 0;
  return machinePace || (a.moveSpeed ?? 27) * (a.mobilityFactor ?? 1) * (a.pace ?? 1);
}

/** Waypoints over the barracks are left out: a way round danger doesn't look at what else is forbidden. */
function flyRound(a: Actor, base: Point, waypoint: Point): void {
  const ahead = a.path.slice(a.pathIndex).filter((point) => !isWithin(point, base, BARRACKS_RADIUS));
  const route: Point[] = [];
  const start = Math.atan2(a.y - base.y, a.x - base.x);
  bendRound(route, base, start, ahead[0] ?? waypoint, BYPASS_RADIUS, BYPASS_TURN);
  a.path = route.concat(ahead);
  a.pathIndex = 0;
}
