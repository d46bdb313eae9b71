import type { Actor, BattleState, MachinePatrol } from '../../records/battleTypes';
import { offset } from '../../rules/bearings';
import { due } from '../../rules/dueTime';
import type { ModernTickApi } from '../battleServices';
import { aheadOf, frogLeg } from './frogJump';
import { MACHINE_GUNS, type Machine, patrolSpec } from './machineCatalogue';

/** Above this speed a vehicle counts as driving. */
export const DRIVING = 1;

/** Sends the next machine of a squad ahead, when the squad is free and its time has come. */
export function startPatrol(
  s: BattleState,
  squad: readonly Machine[],
  vehicle: Actor,
  api: ModernTickApi,
): void {
  if (vehicle.battleSupport) return;
  // Without a time yet, it is drawn below, but only for squads that can patrol.
  if (!due(s.elapsed, vehicle.modernPatrolAt) || squad.some((machine) => machine.machinePatrol)) return;
  const candidates = patrolCandidates(squad);
  if (candidates.length === 0) return;
  vehicle.modernPatrolAt ??= s.elapsed + 5 * api.random(s);
  if (!due(s.elapsed, vehicle.modernPatrolAt)) return;
  const eligible = candidates.filter((machine) => isReady(s, machine, vehicle, api));
  if (eligible.length === 0) return;
  const turn = vehicle.modernPatrolCursor ?? 0;
  vehicle.modernPatrolCursor = turn + 1;
  const machine = eligible[turn % eligible.length];
  machine.machinePatrol = newPatrol(s, machine, vehicle, api);
  machine.posture = 'standing';
}

/** Drones never patrol, and dogs leave it to the machines of their faction. */
function patrolCandidates(squad: readonly Machine[]): Machine[] {
  const own = squad.filter((machine) => MACHINE_GUNS[machine.modernRole]);
  return own.length > 0 ? own : squad.filter((machine) => machine.modernRole === 'dog');
}

function isReady(s: BattleState, machine: Machine, vehicle: Actor, api: ModernTickApi): boolean {
  if (machine.reaction || machine.barracksExit || machine.demolition || machine.armorAssault) return false;
  if (machine.reinforcementJoining || api.avoiding?.(s, machine)) return false;
  return !(machine.modernRole === 'frog' && lagsBehind(machine, vehicle));
}

function lagsBehind(frog: Machine, vehicle: Actor): boolean {
  return (vehicle.currentSpeed ?? 0) > DRIVING && aheadOf(vehicle, frog, vehicle.heading ?? 0) < -60;
}

function newPatrol(s: BattleState, machine: Machine, vehicle: Actor, api: ModernTickApi): MachinePatrol {
  const { distance, patrol } = patrolSpec(machine);
  const heading = vehicle.heading ?? 0;
  const reach = distance[0] + api.random(s) * (distance[1] - distance[0]);
  const job: MachinePatrol = {
    stage: 'outbound',
    start: s.elapsed,
    heading,
    reach,
    jumpFrom: { x: machine.x, y: machine.y },
    target: offset(vehicle, heading, reach),
    speed: patrol[0] + api.random(s) * (patrol[1] - patrol[0]),
    shots: 0,
    nextShot: s.elapsed,
    angle: 0,
    // What a machine comes to note on its way: jobs of one shape are quicker to read.
    arrived: undefined,
    marching: undefined,
    legsLeft: undefined,
    legStarted: undefined,
    jumpDuration: undefined,
    mark: undefined,
    marked: undefined,
    waypointAt: undefined,
    targetId: undefined,
    reloadStarted: undefined,
    returnAt: undefined,
    returnFrom: undefined,
    returnDuration: undefined,
  };
  if (machine.modernRole === 'frog') {
    job.marching = (vehicle.currentSpeed ?? 0) > DRIVING;
    job.legsLeft = job.marching ? 2 : 1;
    frogLeg(s, machine, vehicle, job, api);
  }
  return job;
}
