/*
 * Carries a patrol from setting out to coming home, one call per tick. The stage kept in the job
 * decides the path: goOnPatrol moves the machine out, switches to the patrol on arrival and fires,
 * while comeBack leads it home once the stage is return. Progress lives in the job as start times
 * and places, so a hop is worked out afresh from the clock each time. Clearing machinePatrol ends
 * it all, and the vehicle's clock then holds back the squad's next patrol.
 */
import type { Actor, BattleState, MachinePatrol, Point } from '../../records/battleTypes';
import { isWithin } from '../../rules/distances';
import type { ModernTickApi } from '../battleServices';
import { frogLeg, hopDuration, jump, land } from './frogJump';
import { type Machine, patrolSpec } from './machineCatalogue';
import { RELOAD } from './machineFire';
import type { MachinePass } from './machinePass';
import { route, standingGround, stationOwned } from './machineRoutes';
import { PATROL_ROLES } from './patrolRoles';
import { fireOnPatrol } from './patrolVolley';

/** The way out, the patrol itself, and what is shot on either. */
export function goOnPatrol(
  s: BattleState,
  machine: Machine,
  vehicle: Actor,
  job: MachinePatrol,
  pass: MachinePass,
): void {
  // It looks round before it hops.
  const hops = job.stage === 'outbound' && machine.modernRole === 'frog';
  // goOut moves the frog, so its old place has to be copied first; a reference would already show
  // the new one.
  const from = hops ? { x: machine.x, y: machine.y } : machine;
  if (job.stage === 'outbound' && !goOut(s, machine, vehicle, job, pass)) return;
  if (job.stage === 'patrol') PATROL_ROLES[machine.modernRole]?.(s, machine, job, pass, from);
  fireOnPatrol(s, machine, job, pass);
}

/** False when the frog has just set off on another hop: that is all it does in this tick. */
function goOut(
  s: BattleState,
  machine: Machine,
  vehicle: Actor,
  job: MachinePatrol,
  { api }: MachinePass,
): boolean {
  const now = s.elapsed;
  const frog = machine.modernRole === 'frog';
  if (frog) {
    const from = job.jumpFrom ?? machine;
    job.jumpDuration ??= hopDuration(from, job.target, job.speed);
    // The share of the hop that is over: 0.5 when one of two seconds has passed.
    jump(s, machine, from, job.target, (now - (job.legStarted ?? job.start)) / job.jumpDuration);
  } else route(s, machine, job.target, api);
  const arrived = isWithin(machine, job.target, 25);
  // After 12 seconds a machine that can't get there patrols where it is, but a frog finishes its
  // hop first.
  if (machine.jumpHeight || !(arrived || now - job.start > 12)) return true;
  if (frog && arrived && (job.legsLeft ?? 1) > 1) {
    job.legsLeft = (job.legsLeft ?? 1) - 1;
    frogLeg(s, machine, vehicle, job, api);
    return false;
  }
  job.stage = 'patrol';
  job.arrived = now;
  job.nextShot = now;
  machine.jumpHeight = 0;
  machine.pace = job.speed;
  return true;
}

/** Back at its station a machine reloads, and the squad's next one may go. */
export function comeBack(
  s: BattleState,
  machine: Machine,
  vehicle: Actor,
  station: Point,
  job: MachinePatrol,
  api: ModernTickApi,
): void {
  const owned = stationOwned(s, machine);
  // Happens once, as the return begins. A magazine from which nothing was fired is kept.
  if (!job.reloadStarted) {
    job.reloadStarted = true;
    if (job.shots && machine.machineAmmo) {
      machine.machineAmmo = 0;
      machine.machineReloadAt = s.elapsed + RELOAD;
    }
  }
  machine.shieldActive = false;
  if (machine.modernRole === 'frog' && !owned) hopHome(s, machine, station, job);
  else route(s, machine, station, api);
  // Under an order the patrol ends wherever the machine stands.
  if (!owned && (machine.jumpHeight || !isThere(machine, station))) return;
  machine.machinePatrol = null;
  land(s, machine);
  machine.pace = 1;
  vehicle.modernPatrolAt = s.elapsed + patrolSpec(machine).interval;
  if (machine.modernRole === 'shield') {
    machine.hp = Math.min(machine.maxHp, machine.hp + 0.2 * machine.maxHp);
  }
}

/** Not everybody can stand on closed ground: some come only as near as they can. */
function isThere(machine: Machine, station: Point): boolean {
  return isWithin(machine, station, 28) || isWithin(machine, standingGround(station), 28);
}

function hopHome(s: BattleState, frog: Machine, station: Point, job: MachinePatrol): void {
  // Start, place and duration are kept from the first tick; taken anew each time, the hop would
  // never get beyond its beginning.
  job.returnAt ??= s.elapsed;
  job.returnFrom ??= { x: frog.x, y: frog.y };
  job.returnDuration ??= hopDuration(job.returnFrom, station, job.speed);
  jump(s, frog, job.returnFrom, station, (s.elapsed - job.returnAt) / job.returnDuration);
}
