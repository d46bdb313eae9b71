import type { BattleState, MachinePatrol, MachineRole } from '../../records/battleTypes';
import { due } from '../../rules/dueTime';
import type { ShotTarget } from '../battleServices';
import { MACHINE_GUNS, type Machine } from './machineCatalogue';
import { fire } from './machineFire';
import type { MachinePass } from './machinePass';
import { isTriggered, motoTarget, nearTargets } from './machineTargets';

/** Rounds of one patrol and the seconds between them; the other machines shoot by rules of their own. */
const VOLLEYS: Partial<Record<MachineRole, { rounds: number; pause: number }>> = {
  ball: { rounds: 5, pause: 0.1 },
  moto: { rounds: 2, pause: 1 },
  helicopter: { rounds: 3, pause: 1 },
};

/** The shots of balls, motos and helicopters, on their way out and on patrol. */
export function fireOnPatrol(
  s: BattleState,
  machine: Machine,
  job: MachinePatrol,
  { api, targets }: MachinePass,
): void {
  const volley = VOLLEYS[machine.modernRole];
  const gun = MACHINE_GUNS[machine.modernRole];
  const shots = job.shots ?? 0;
  if (!volley || !gun || shots >= volley.rounds || !due(s.elapsed, job.nextShot)) return;
  const moto = machine.modernRole === 'moto';
  const near = nearTargets(machine, machine, targets);
  if (near.length === 0 && (moto || !isTriggered(machine, machine, targets))) return;
  const target = moto ? motoTarget(machine, near) : inTurn(near, shots, volley.rounds);
  if (target && fire(s, machine, target, gun.weapon, api)) job.shots = shots + 1;
  job.nextShot = s.elapsed + volley.pause;
}

/** Each round goes to the next of the nearest targets. */
function inTurn(targets: readonly ShotTarget[], shots: number, rounds: number): ShotTarget | null {
  return targets.length > 0 ? targets[shots % Math.min(rounds, targets.length)] : null;
}
