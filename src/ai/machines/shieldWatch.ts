/*
 * Keeps a shield car posted on the line from its vehicle to the enemy. The job made by standWatch
 * starts in the patrol stage and fixes the distance to the vehicle; holdShield then turns the
 * shield, updates the place and fires, in that order.
 */
import type { Actor, BattleState, MachinePatrol } from '../../records/battleTypes';
import { bearing, offset } from '../../rules/bearings';
import { due } from '../../rules/dueTime';
import type { ModernTickApi } from '../battleServices';
import { type Machine, spec } from './machineCatalogue';
import { fire } from './machineFire';
import type { MachinePass } from './machinePass';
import { route } from './machineRoutes';
import { firstTarget } from './machineTargets';

/** The standing job of a shield car: between its vehicle and the enemy. */
export function standWatch(s: BattleState, car: Machine, vehicle: Actor, api: ModernTickApi): MachinePatrol {
  return {
    stage: 'patrol',
    start: s.elapsed,
    heading: vehicle.heading ?? 0,
    reach: 90 + 20 * api.random(s),
    target: { x: car.x, y: car.y },
    speed: 1.2,
    shots: 0,
    nextShot: s.elapsed,
  };
}

/** Turns the shield to the nearest enemy, stands in his way and fires over the shield's edge. */
export function holdShield(
  s: BattleState,
  car: Machine,
  vehicle: Actor,
  job: MachinePatrol,
  { api, targets }: MachinePass,
): void {
  const now = s.elapsed;
  const { range, shieldHp } = spec(car);
  const enemy = firstTarget(car, targets, range, true);
  // Measured from the vehicle, not from the car, so that a place along this heading lies between
  // vehicle and enemy.
  const heading = enemy ? bearing(vehicle, enemy) : (vehicle.heading ?? 0);
  car.shieldHeading = heading;
  car.shieldActive = (car.shieldHp ?? shieldHp ?? 0) > 0;
  if (due(now, car.shieldTrackAt)) {
    // The shield turns on each call, but a new place is chosen only every 0.5 to 1 second.
    car.shieldTrackAt = now + 0.5 + 0.5 * api.random(s);
    car.machineRouteAt = 0;
    route(s, car, offset(vehicle, heading, job.reach), api);
  }
  if (!enemy || !due(now, job.nextShot)) return;
  car.forcedHit = api.random(s) < 0.4;
  if (fire(s, car, enemy, 'lab_cannon', api)) job.shots = (job.shots ?? 0) + 1;
  // The pause also follows a refused shot, which isn't counted.
  job.nextShot = now + 0.4;
}
