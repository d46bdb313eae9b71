import type { Actor, BattleState, MachinePatrol } from '../../records/battleTypes';
import { isShort, isWithin } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { bombing } from './droneBombing';
import { land } from './frogJump';
import { MACHINE_GUNS, type Machine, spec } from './machineCatalogue';
import { fire } from './machineFire';
import type { MachinePass } from './machinePass';
import { home, route, stationOwned } from './machineRoutes';
import { firstTarget, hasTarget, motoTarget, nearTargets } from './machineTargets';
import { comeBack, goOnPatrol } from './patrolJob';
import { DRIVING } from './patrolStart';
import { holdShield, standWatch } from './shieldWatch';

/** How far from its vehicle a patrol may lead a machine, and a frog. */
const LEASH = 420;
const FROG_LEASH = 800;

/** Without a vehicle a machine stays where it is and fires at what comes into reach. */
export function actAlone(s: BattleState, machine: Machine, pass: MachinePass): void {
  const drone = machine.modernRole === 'combat_drone';
  machine.machinePatrol = null;
  if (!drone) machine.bombRun = false;
  land(s, machine);
  machine.shieldActive = false;
  if (machine.weaponRaised) machine.weaponRaised = null;
  // Else the luck of its last round on watch would decide all that follow.
  if (machine.modernRole === 'shield') machine.forcedHit = null;
  machine.pace = 1;
  if (due(s.elapsed, machine.nextShotAt)) fireAlone(s, machine, pass);
  if (!drone || machine.reaction || machine.reinforcementJoining) return;
  if (isAvoiding(s, machine, pass)) return;
  bombing(s, machine, null, pass);
}

/** A machine follows its vehicle, or is on patrol; each step may end its turn. */
export function actInSquad(s: BattleState, machine: Machine, vehicle: Actor, pass: MachinePass): void {
  const { api } = pass;
  const now = s.elapsed;
  const role = machine.modernRole;
  if (role === 'shield') machine.machinePatrol ??= standWatch(s, machine, vehicle, api);
  if (machine.weaponRaised && now >= machine.weaponRaised.until) machine.weaponRaised = null;
  if (isCalledAway(s, machine, pass)) {
    machine.shieldActive = false;
    land(s, machine);
    return;
  }
  if (machine.reinforcementJoining) {
    machine.shieldActive = false;
    land(s, machine);
    route(s, machine, home(machine, vehicle), api);
    return;
  }
  const job = machine.machinePatrol ?? null;
  const owned = job !== null && stationOwned(s, machine);
  if (job) keepToLeash(s, machine, vehicle, job, owned);
  machine.pace = job ? job.speed : 1;
  if (!MACHINE_GUNS[role]) snipe(s, machine, pass);
  if (role === 'combat_drone' && bombing(s, machine, vehicle, pass)) return;
  if (!job) followVehicle(s, machine, vehicle, pass);
  else if (job.stage === 'return') comeBack(s, machine, vehicle, home(machine, vehicle), job, api);
  else if (role === 'shield') holdShield(s, machine, vehicle, job, pass);
  else goOnPatrol(s, machine, vehicle, job, pass);
}

function fireAlone(s: BattleState, machine: Machine, { api, targets }: MachinePass): void {
  const { range } = spec(machine);
  let target = null;
  if (machine.modernRole !== 'moto') target = firstTarget(machine, targets, range, false);
  else if (due(s.elapsed, machine.machineReloadAt)) {
    target = motoTarget(machine, nearTargets(machine, machine, targets));
  }
  if (!target) return;
  fire(s, machine, target, MACHINE_GUNS[machine.modernRole]?.weapon ?? 'machine_sniper', api);
  machine.nextShotAt = s.elapsed + machine.reloadSeconds;
}

function isCalledAway(s: BattleState, machine: Machine, pass: MachinePass): boolean {
  return (
    Boolean(machine.reaction || machine.demolition || machine.armorAssault) || isAvoiding(s, machine, pass)
  );
}

function isAvoiding(s: BattleState, machine: Machine, { api, evading }: MachinePass): boolean {
  return evading && api.avoiding?.(s, machine) === true;
}

/** An order turns the way out into a patrol on the spot; going too far ends a patrol. */
function keepToLeash(
  s: BattleState,
  machine: Machine,
  vehicle: Actor,
  job: MachinePatrol,
  owned: boolean,
): void {
  if (owned) {
    if (job.stage !== 'outbound') return;
    job.stage = 'patrol';
    job.arrived = s.elapsed;
    job.nextShot = s.elapsed;
    land(s, machine);
    job.target = { x: machine.x, y: machine.y };
    return;
  }
  if (job.stage === 'return' || machine.bombRun) return;
  if (isWithin(machine, vehicle, machine.modernRole === 'frog' ? FROG_LEASH : LEASH)) return;
  job.stage = 'return';
  job.returnAt = undefined;
  job.returnFrom = undefined;
}

/** The single shots of dogs and drones. */
function snipe(s: BattleState, machine: Machine, { api, targets }: MachinePass): void {
  if (!due(s.elapsed, machine.nextShotAt)) return;
  const { range, reload } = spec(machine);
  const target = firstTarget(machine, targets, range, true);
  if (!target || !api.aimReady(s, machine, target)) return;
  fire(s, machine, target, 'machine_sniper', api);
  machine.nextShotAt = s.elapsed + (reload ?? 1);
}

function followVehicle(
  s: BattleState,
  machine: Machine,
  vehicle: Actor,
  { api, targets }: MachinePass,
): void {
  const role = machine.modernRole;
  const { x, y } = machine;
  // An order takes a frog's patrol from it in the middle of a hop.
  if (machine.jumpHeight) land(s, machine);
  if (role === 'ball' || role === 'frog' || role === 'crawler') {
    machine.posture = hasTarget(machine, targets, spec(machine).range) ? 'prone' : 'standing';
  }
  if (machine.posture === 'prone') machine.pace = 0.5;
  const catchesUp = role === 'frog' && machine.posture !== 'prone' && (vehicle.currentSpeed ?? 0) > DRIVING;
  // Most have their place from an order, and needn't know where their vehicle would have them.
  if (!catchesUp && stationOwned(s, machine)) return;
  const station = home(machine, vehicle);
  const dx = station.x - x;
  const dy = station.y - y;
  if (catchesUp && !isShort(dx, dy, 60)) machine.pace = 3.5;
  if (!isShort(dx, dy, 12)) route(s, machine, station, api);
}
