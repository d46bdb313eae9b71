import type { BattleState, Placement, Point } from '../../records/battleTypes';
import { passable } from '../../rules/battlefield/passability';
import { nearest } from '../../rules/battlefield/pathGrid';
import { offset } from '../../rules/bearings';
import { isWithin } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import type { ModernTickApi } from '../battleServices';
import type { Machine } from './machineCatalogue';

/** Whether the machine's place is given by an order or a tactic of its formation, not by its patrol. */
export function stationOwned(s: BattleState, machine: Machine): boolean {
  if (machine.commandActive) return true;
  if (!s.personalProfiles) return false;
  if (machine.reaction || machine.demolition || machine.armorAssault || machine.reinforcementJoining) {
    return false;
  }
  const formations = machine.team === 1 ? s.networkEnemyFormations : s.formations;
  return formations?.find((f) => f.id === machine.formationId)?.personalControl === true;
}

/** The machine's station behind its vehicle. */
export function home(machine: Machine, vehicle: Point & Partial<Placement>): Point {
  const slot = machine.escortSlot ?? 0;
  const dog = machine.modernRole === 'dog';
  const row = 30 * Math.floor(slot / 5);
  const station = offset(
    vehicle,
    vehicle.heading ?? 0,
    -((dog ? 20 : machine.flying ? 28 : 42) + row),
    dog ? (slot % 2 === 1 ? -20 : 20) : ((slot % 3) - 1) * 24,
  );
  return machine.modernRole === 'frog' ? standingGround(station) : station;
}

/** The point itself, or the nearest one on which soldiers can stand. */
export function standingGround(point: Point): Point {
  if (isStandingGround(point)) return point;
  const { x, y } = nearest(point, 'infantry');
  return { x, y };
}

export function isStandingGround({ x, y }: Point): boolean {
  return passable(x, y, 'infantry');
}

/**
 * Sends a machine to a point, at most about three times a second. Only a `combat` route may take it away
 * from the place that an order gave it.
 */
export function route(
  s: BattleState,
  machine: Machine,
  point: Point,
  api: ModernTickApi,
  combat = false,
): void {
  if (!combat && stationOwned(s, machine)) return;
  if (isUnderWay(machine, point) || !due(s.elapsed, machine.machineRouteAt)) return;
  machine.machineRouteAt = s.elapsed + 0.35;
  api.routeTo(s, machine, point, true);
}

function isUnderWay(machine: Machine, point: Point): boolean {
  if (machine.blocked || !machine.goal || !isWithin(machine.goal, point, 18)) return false;
  return machine.needsPath || machine.pathIndex < machine.path.length || isWithin(machine, point, 12);
}
