import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { offset } from '../../rules/bearings';
import { squaredDistance } from '../../rules/distances';
import type { ModernTickApi, ShotTarget } from '../battleServices';
import type { Machine } from './machineCatalogue';
import { fire } from './machineFire';
import type { MachinePass } from './machinePass';
import { home, route, stationOwned } from './machineRoutes';
import { bombTarget } from './machineTargets';

/** How far away a drone looks for a target for its bomb. */
const SEARCH = 1000;
const DROP_DISTANCE = 35;

/** Flies the drone's one bomb to its target and the drone back; true while there is a target. */
export function bombing(
  s: BattleState,
  drone: Machine,
  vehicle: Actor | null,
  { api, targets }: MachinePass,
): boolean {
  if (!drone.bombs && !drone.bombRun) return false;
  // Its goal changes on the way. Without a vehicle that is where it returns to.
  const origin = drone.formationStation ?? drone.goal ?? drone;
  const prey = drone.bombs ? bombTarget(drone, targets, SEARCH) : null;
  if (!prey) {
    if (drone.bombRun) flyBack(s, drone, vehicle, origin, api);
    return false;
  }
  if (!drone.bombRun) drone.machineRouteAt = 0;
  drone.bombRun = true;
  route(s, drone, prey, api, true);
  if (squaredDistance(drone, prey) >= DROP_DISTANCE * DROP_DISTANCE) return true;
  if (drop(s, drone, prey, api)) {
    drone.bombs = (drone.bombs ?? 0) - 1;
    flyBack(s, drone, vehicle, origin, api);
  }
  return true;
}

/** The bomb falls where the target will be. */
function drop(s: BattleState, drone: Machine, prey: ShotTarget, api: ModernTickApi): boolean {
  const duration = 1.6 + 0.5 * api.random(s);
  const aim = offset(prey, prey.heading ?? 0, (prey.currentSpeed ?? 0) * duration);
  const bomb = { duration, sourceHeight: 90, guided: false, canDamageLabs: true, damageMultiplier: 1 };
  return fire(s, drone, aim, 'drone_bomb', api, bomb) !== null;
}

function flyBack(
  s: BattleState,
  drone: Machine,
  vehicle: Actor | null,
  origin: Point,
  api: ModernTickApi,
): void {
  drone.bombRun = false;
  drone.machineRouteAt = 0;
  const station = stationOwned(s, drone) ? drone.formationStation : null;
  route(s, drone, station ?? (vehicle ? home(drone, vehicle) : origin), api, true);
}
