import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { wrap } from '../../rules/bearings';
import { clamp } from '../../rules/clamp';
import { facing, proposed, takeStep } from './groundStep';
import { hasPassed } from './journey';
import { marchRate } from './marchRate';
import { groundUnder } from './terrainSamples';

const ACCELERATION = 18;
const BRAKING = 30;
/** A vehicle backs up to what lies behind it and nearer than this. */
const BACKING_DISTANCE = 180;
/** Beyond this error of its facing a vehicle turns on the spot. */
const WIDEST_DRIVING_ERROR = 0.48;

/** Vehicles, guns and launchers turn before they drive, take time to speed up, and back out of short ways. */
export function drive(s: BattleState, a: Actor, dt: number): void {
  if (!a.alive || a.blocked || a.pathIndex >= a.path.length) {
    stand(a, dt);
    return;
  }
  const waypoint = a.path[a.pathIndex];
  let dx = waypoint.x - a.x;
  let dy = waypoint.y - a.y;
  if (hasPassed(s, a, dx * dx + dy * dy, 4)) {
    a.pathIndex++;
    return;
  }
  const isNear = dx * dx + dy * dy < BACKING_DISTANCE * BACKING_DISTANCE;
  const target = s.physicsRuntime.steer(s, a, waypoint);
  dx = target.x - a.x;
  dy = target.y - a.y;
  const distance = Math.sqrt(dx * dx + dy * dy);
  const bearing = Math.atan2(dy, dx);
  if (isNewTarget(a, waypoint)) {
    const behind = Math.abs(wrap(bearing - a.heading)) > 0.62 * Math.PI;
    a.driveDirection = behind && (isNear || a.reaction) ? -1 : 1;
  }
  const reverse = a.driveDirection === -1;
  const error = wrap((reverse ? bearing + Math.PI : bearing) - a.heading);
  const turn = turnRate(a) * dt;
  a.heading += clamp(error, -turn, turn);
  if (Math.abs(error) > WIDEST_DRIVING_ERROR) {
    a.currentSpeed = 0;
    return;
  }
  const straightness = Math.max(0.35, Math.cos(error) ** 2);
  const heading = a.heading;
  facing.cos = Math.cos(heading);
  facing.sin = Math.sin(heading);
  const wanted = marchRate(s, a, groundUnder(a), facing) * straightness * (reverse ? 0.7 : 1);
  const speed = a.currentSpeed ?? 0;
  const rate = speed + clamp(wanted - speed, -BRAKING * dt, ACCELERATION * dt);
  a.currentSpeed = rate;
  const length = Math.min(distance, rate * dt);
  const along = reverse ? -length : length;
  proposed.x = a.x + facing.cos * along;
  proposed.y = a.y + facing.sin * along;
  if (takeStep(s, a, dt) && a.type === 'rocket' && length > 0.001) a.relocationLastProgress = s.elapsed;
}

/** A vehicle that has nowhere to go turns to the side that it defends. */
function stand(a: Actor, dt: number): void {
  a.currentSpeed = 0;
  const facing = a.defenseHeading;
  if (facing === undefined || facing === a.heading || !Number.isFinite(facing)) return;
  if (!a.alive || a.needsPath || !a.stage?.startsWith('defend')) return;
  const turn = turnRate(a) * dt;
  a.heading += clamp(wrap(facing - a.heading), -turn, turn);
}

function turnRate(a: Actor): number {
  return a.role === 'heavy' ? 0.85 : 1.15;
}

/** The points behind the texts in `driveTarget`, which is saved: writing such a text is far dearer than a look. */
const driveTargets = new WeakMap<Actor, Point & { text: string }>();

/** Whether the drive direction has yet to be chosen for this target. */
function isNewTarget(a: Actor, target: Point): boolean {
  const last = driveTargets.get(a);
  if (last && last.x === target.x && last.y === target.y && last.text === a.driveTarget) return false;
  const text = `${target.x},${target.y}`;
  driveTargets.set(a, { x: target.x, y: target.y, text });
  if (a.driveTarget === text) return false;
  a.driveTarget = text;
  return true;
}
