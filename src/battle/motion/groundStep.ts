import type { Actor, BattleState, Point } from '../../records/battleTypes';
import type { Facing } from '../../rules/battlefield/groundHeight';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { passable, segmentPassable } from '../../rules/battlefield/passability';
import { squaredDistance } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { blockingBase } from './barracksGround';
import { boundaryStep } from './boundaryStep';
import { gunInWay, isGoingTo, noteStop } from './gunSpacing';
import { endJourney } from './journey';
import { isMotor } from './movementKinds';
import { lookForWay, redirect } from './routeRequests';
import { groundAfterStep } from './terrainSamples';

/** Seconds between two looks for a way round a gun. */
const WAY_ROUND_SECONDS = 1;

/** The point that an actor would step to, and its heading. Written anew for every actor, kept by nobody. */
export const proposed: Point = { x: 0, y: 0 };
export const facing: Facing = { cos: 1, sin: 0 };

/** Carries out the proposed step of an actor; false when it may not go there and stops. */
export function takeStep(s: BattleState, a: Actor, dt: number): boolean {
  const point = boundaryStep(a, proposed);
  if (isClosed(s, a, point)) {
    stop(s, a);
    return false;
  }
  const gun = gunInWay(s, a, point);
  if (gun) {
    stopShort(s, a, gun);
    return false;
  }
  placeAt(s, a, point, dt);
  const ground = groundAfterStep(a);
  a.z = ground.height;
  a.pitch = ground.dx * facing.cos + ground.dy * facing.sin;
  return true;
}

/** Lets the collision runtime settle where the actor ends up, and notes the speed that came of it. */
export function placeAt(s: BattleState, a: Actor, point: Point, dt: number): void {
  const { x, y } = a;
  s.physicsRuntime.step(s, a, point);
  const dx = a.x - x;
  const dy = a.y - y;
  a.currentSpeed = Math.sqrt(dx * dx + dy * dy) / dt;
}

/** Whoever was going right to the other gun has arrived; otherwise he looks for a way round it. */
function stopShort(s: BattleState, a: Actor, gun: Actor): void {
  a.currentSpeed = 0;
  if (isGoingTo(a, gun)) {
    endJourney(s, a);
    a.goal = { x: a.x, y: a.y };
    return;
  }
  noteStop(s, a);
  if (!due(s.elapsed, a.replanAfter)) return;
  a.replanAfter = s.elapsed + WAY_ROUND_SECONDS;
  redirect(s, a, a.goal);
}

/** The actor can't go on, and looks for another way. */
function stop(s: BattleState, a: Actor): void {
  a.currentSpeed = 0;
  if (a.needsPath) return;
  a.blocked = true;
  lookForWay(s, a);
}

/** Whether the ground is closed. Whoever has got onto such ground may leave it. */
function isClosed(s: BattleState, a: Actor, point: Point): boolean {
  // Most battles are spared the call: each with a fraction among its arguments makes garbage.
  const base = s.barracksPassThrough ? null : blockingBase(s, a, point.x, point.y);
  if (base && squaredDistance(point, base) <= squaredDistance(a, base)) return true;
  if (s.collisionMode === 'none') return false;
  const type = movementProfile(a);
  const open = passable(point.x, point.y, type) && (!isMotor(a) || segmentPassable(a, point, type));
  // A vehicle that drives out of a building may come to stand right at its wall, from where no way is free.
  return !open && (isMotor(a) ? segmentPassable(a, a, type) : passable(a.x, a.y, type));
}
