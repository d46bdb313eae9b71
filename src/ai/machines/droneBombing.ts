import type { BattleState, Point } from '../../battle/state/battleTypes';
import { offset } from '../../rules/bearings';
import { squaredDistance } from '../../rules/distances';
import type { ModernTickApi, ShotTarget } from '../battleServices';
import type { Machine } from './machineCatalogue';
import { fire } from './machineFire';
import { route, stationOwned } from './machineRoutes';
import { bombTarget, type MachineTargets } from './machineTargets';

/** How far away a drone looks for a target for its bomb. */
const SEARCH = 1000;
const DROP_DISTANCE = 35;

/** Flies the drone's one bomb to its target and the drone back; true while there is a target. */
export function bombing(
  s: BattleState,
  drone: Machine,
  targets: MachineTargets,
  api: ModernTickApi,
  fallback: Point,
): boolean {
  const prey = drone.bombs ? bombTarget(drone, targets, SEARCH) : null;
  if (!prey) {
    if (drone.bombRun) flyBack(s, drone, api, fallback);
    return false;
  }
  if (!drone.bombRun) drone.machineRouteAt = 0;
  drone.bombRun = true;
  route(s, drone, prey, api, true);
  if (squaredDistance(drone, prey) >= DROP_DISTANCE * DROP_DISTANCE) return true;
  if (drop(s, drone, prey, api)) {
    drone.bombs = (drone.bombs ?? 0) - 1;
    flyBack(s, drone, api, fallback);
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

function flyBack(s: BattleState, drone: Machine, api: ModernTickApi, fallback: Point): void {
  drone.bombRun = false;
  drone.machineRouteAt = 0;
  const station = stationOwned(s, drone) ? drone.formationStation : null;
  route(s, drone, station ?? fallback, api, true);
}
