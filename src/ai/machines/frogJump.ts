import type { Actor, BattleState, MachinePatrol, Point } from '../../records/battleTypes';
import { offset } from '../../rules/bearings';
import { distance } from '../../rules/distances';
import type { ModernTickApi } from '../battleServices';
import type { Machine } from './machineCatalogue';
import { isStandingGround, standingGround } from './machineRoutes';

/** World units a second of a frog in the air, before its patrol speed counts. */
const JUMP_SPEED = 34;
const PEAK = 80;

/** No hop is over sooner. */
const SHORTEST = 0.15;

/** How far ahead of its moving vehicle a frog may land. */
const LEAD = 420;

/** Puts the frog where it is at this share of a hop. */
export function jump(s: BattleState, frog: Machine, from: Point, to: Point, share: number): void {
  const goal = standingGround(to);
  const t = Math.max(0, Math.min(1, share));
  const height = frog.jumpHeight;
  frog.jumpHeight = t === 1 ? 0 : PEAK * Math.sin(Math.PI * t);
  const wanted = { x: from.x + (goal.x - from.x) * t, y: from.y + (goal.y - from.y) * t };
  const place = s.physicsRuntime.move(s, frog, wanted);
  if (s.physicsRuntime.blocker(s, frog, place)) frog.jumpHeight = height;
  else s.physicsRuntime.relocate(s, frog, place);
  frog.path = [];
  frog.pathIndex = 0;
  frog.needsPath = false;
  frog.blocked = false;
  frog.goal = { x: goal.x, y: goal.y };
}

/** Ends a hop at once: a frog over ground that it can't stand on comes down beside it. */
export function land(s: BattleState, machine: Machine): void {
  if (machine.jumpHeight && !isStandingGround(machine)) {
    s.physicsRuntime.relocate(s, machine, standingGround(machine));
  }
  machine.jumpHeight = 0;
}

export function hopDuration(from: Point, to: Point, speed: number): number {
  return Math.max(SHORTEST, distance(from, to) / (JUMP_SPEED * speed));
}

/** Begins the next hop of a patrol; while the vehicle drives, the frog leaps on from where it stands. */
export function frogLeg(
  s: BattleState,
  frog: Machine,
  vehicle: Actor,
  job: MachinePatrol,
  api: ModernTickApi,
): void {
  job.jumpFrom = { x: frog.x, y: frog.y };
  job.legStarted = s.elapsed;
  job.heading = vehicle.heading || job.heading;
  const length = job.marching ? 250 + 50 * api.random(s) : 300;
  job.target = standingGround(offset(job.marching ? frog : vehicle, job.heading, length));
  job.jumpDuration = hopDuration(frog, job.target, job.speed);
  const pace = vehicle.currentSpeed ?? 0;
  if (!job.marching || pace <= 0) return;
  const legs = job.legsLeft ?? 1;
  const reserve = aheadOf(vehicle, frog, job.heading) + length + (legs > 1 ? 250 : 0) - LEAD;
  if (reserve > 0) {
    job.jumpDuration = Math.min(job.jumpDuration, Math.max(SHORTEST, reserve / (pace * legs + 1)));
  }
}

/** How far the machine is in front of its vehicle, seen along a heading. */
export function aheadOf(vehicle: Point, machine: Point, heading: number): number {
  return (machine.x - vehicle.x) * Math.cos(heading) + (machine.y - vehicle.y) * Math.sin(heading);
}
