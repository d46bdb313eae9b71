import type { Actor, BattleState, Point } from '../../records/battleTypes';
import type { Facing } from '../../rules/battlefield/groundHeight';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { passable, segmentPassable } from '../../rules/battlefield/passability';
import { due } from '../../rules/dueTime';
import { supportFor } from '../support/livingSupport';
import { blockingBase } from './barracksGround';
import { boundaryStep } from './boundaryStep';
import { isMotor } from './movementKinds';
import { redirect, routeTo } from './routeRequests';
import { groundAfterStep } from './terrainSamples';

/** The point that an actor would step to, and its heading. Written anew for every actor, kept by nobody. */
export const proposed: Point = { x: 0, y: 0 };
export const facing: Facing = { cos: 1, sin: 0 };

/** Carries out the proposed step of an actor; false when it may not go there and stops. */
export function takeStep(s: BattleState, a: Actor, dt: number): boolean {
  const point = boundaryStep(a, proposed);
  if (!(s.barracksPassThrough && s.collisionMode === 'none') && mustStop(s, a, point)) return false;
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

/** Whether something stands in the way; the actor then looks for another. */
function mustStop(s: BattleState, a: Actor, point: Point): boolean {
  if (isRefused(s, a, point)) {
    a.currentSpeed = 0;
    if (!a.needsPath) {
      a.blocked = true;
      (a.reaction ? redirect : routeTo)(s, a, a.goal, a.avoidVision);
    }
    return true;
  }
  if (s.collisionMode !== 'basic' || !crowdsGuns(s, a, point)) return false;
  a.currentSpeed = 0;
  if (due(s.elapsed, a.replanAfter)) {
    a.replanAfter = s.elapsed + 1;
    redirect(s, a, a.goal);
  }
  return true;
}

function isRefused(s: BattleState, a: Actor, point: Point): boolean {
  if (blockingBase(s, a, point.x, point.y)) return true;
  if (s.collisionMode === 'none') return false;
  const type = movementProfile(a);
  return !passable(point.x, point.y, type) || (isMotor(a) && !segmentPassable(a, point, type));
}

/** Whether a gun or launcher would come too near to another of its side, and nearer than it is. */
function crowdsGuns(s: BattleState, a: Actor, point: Point): boolean {
  if (a.type !== 'artillery' && a.type !== 'rocket') return false;
  for (const gun of supportFor(s, a.team)) {
    if (gun === a) continue;
    const next = Math.hypot(point.x - gun.x, point.y - gun.y);
    if (next <= 36 && next <= Math.hypot(a.x - gun.x, a.y - gun.y) + 1e-6) return true;
  }
  return false;
}
