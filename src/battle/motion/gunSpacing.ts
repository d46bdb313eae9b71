import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { segmentPassable } from '../../rules/battlefield/passability';
import type { Zone } from '../../rules/battlefield/zoneFootprints';
import { distance, isWithin, squaredDistance } from '../../rules/distances';
import { supportFor } from '../state/livingSupport';
import { pointOnSideOf } from './barracksGround';
import { isTravelling } from './journey';
import { isGun } from './movementKinds';

/*
 * In the mode "basic" guns and launchers keep apart. They drive round those that have taken their positions, and stop
 * short of them, for a while; nobody stops for a gun that is on its way: a whole battery sets out from one place.
 */

/** Two guns side by side. */
const GUN_CLEARANCE = 36;
/** From so far away one gets round a gun without coming nearer to it. */
const ROOM_TO_TURN = 60;
/** Who gets no nearer to his position for so long drives past the others: they may have come to rest all around him. */
const PATIENCE_SECONDS = 12;
/** So much nearer counts. */
const PROGRESS = 40;

function keepsApart(s: BattleState, a: Actor): boolean {
  return s.collisionMode === 'basic' && isGun(a);
}

/** The places that a gun's route has to go round: those of all guns at rest, and where the others are going. */
export function restingGuns(s: BattleState, a: Actor): Zone[] {
  const resting: Zone[] = [];
  if (!keepsApart(s, a)) return resting;
  for (const gun of supportFor(s, a.team)) {
    if (gun === a) continue;
    const { x, y } = isTravelling(gun) ? gun.goal : gun;
    resting.push({ x, y, radius: GUN_CLEARANCE });
  }
  return resting;
}

/** The gun at rest that keeps an actor from a place. From one that he is too near to he may leave. */
export function gunInWay(s: BattleState, a: Actor, place: Point, reach = GUN_CLEARANCE): Actor | null {
  if (!keepsApart(s, a)) return null;
  for (const gun of a.team === 0 ? s.supportUnits : s.enemies) {
    if (!isGun(gun) || gun === a || !gun.alive || !isWithin(place, gun, reach)) continue;
    if (isTravelling(gun) || squaredDistance(place, gun) > squaredDistance(a, gun)) continue;
    if (isGoingTo(a, gun) || !isHeldUp(s, a)) return gun;
  }
  return null;
}

/** Whether the other gun stands where this one is going. */
export function isGoingTo(a: Actor, gun: Actor): boolean {
  return isWithin(a.goal, gun, GUN_CLEARANCE);
}

/** Notes that another gun has stopped this one. */
export function noteStop(s: BattleState, a: Actor): void {
  if (!hasComeNearer(a)) return;
  a.physicsProgressDistance = distance(a, a.goal);
  a.physicsProgressAt = s.elapsed;
}

function isHeldUp(s: BattleState, a: Actor): boolean {
  return s.elapsed - (a.physicsProgressAt ?? s.elapsed) > PATIENCE_SECONDS && !hasComeNearer(a);
}

/** Whether he is nearer to his position than when he was stopped; on a new way he hasn't been yet. */
function hasComeNearer(a: Actor): boolean {
  return distance(a, a.goal) < (a.physicsProgressDistance ?? Number.POSITIVE_INFINITY) - PROGRESS;
}

/** Where a route begins: whoever has been stopped by a gun first backs off from it. */
export function clearOfGuns(s: BattleState, a: Actor): Point {
  const gun = gunInWay(s, a, a, GUN_CLEARANCE + 4);
  if (!gun) return a;
  const clear = pointOnSideOf(a, gun, ROOM_TO_TURN);
  return segmentPassable(a, clear, 'vehicle') ? clear : a;
}
