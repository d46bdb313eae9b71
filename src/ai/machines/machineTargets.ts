import type { BattleState, Point } from '../../battle/state/battleTypes';
import { isWithin } from '../../rules/distances';
import type { ShotTarget } from '../battleServices';
import { MACHINE_GUNS, type Machine } from './machineCatalogue';
import {
  fileTargets,
  hasTargetBetween,
  nearestTarget,
  type SightedTargets,
  targetsBetween,
} from './sightedTargets';

/** A faction's machines open fire once something comes this close, but only at what is further away … */
const TRIGGER = 500;
/** … and no further than this. */
const BAND_END = 700;

/** What a shield car lets come too close for its cannon, unless it drives or flies. */
const SHIELD_BLIND = 70;

/** What one side may shoot at during a tick. */
export interface TeamTargets {
  all: SightedTargets;
  /** For the bombs of the drones; filed when the first one looks for a target. */
  prey: { laboratories: SightedTargets; vehicles: SightedTargets } | null;
}

/** By team. */
export type MachineTargets = readonly [TeamTargets, TeamTargets];

export function findMachineTargets(s: BattleState, candidates: Iterable<ShotTarget>): MachineTargets {
  const left: ShotTarget[] = [];
  const right: ShotTarget[] = [];
  for (const target of candidates) {
    // Strongpoints have no team and count as the right side's.
    if ((target.team ?? 1) === 0) {
      if (target.enemyKnown) right.push(target);
    } else if (target.known) left.push(target);
  }
  return [
    { all: fileTargets(s, left), prey: null },
    { all: fileTargets(s, right), prey: null },
  ];
}

/**
 * The targets of a machine on patrol. Most patrols meet nobody, and most who do are reloading, so the lists are
 * only made when they are asked for. `filterShield` spares a shield car the soldiers at its feet.
 */
export class TargetLists {
  private readonly sighted: SightedTargets;
  private readonly place: Point;
  private readonly range: number;
  private readonly blind: boolean;
  private nearList: ShotTarget[] | null = null;

  constructor(machine: Machine, targets: MachineTargets, range: number, filterShield: boolean) {
    this.sighted = targetsOf(machine, targets).all;
    this.place = { x: machine.x, y: machine.y };
    this.range = range;
    this.blind = filterShield && machine.modernRole === 'shield';
  }

  /** What the machine may attack now, nearest first. */
  get near(): readonly ShotTarget[] {
    const { sighted, place, range } = this;
    this.nearList ??= isTriggeredAt(sighted, place, range, this.blind)
      ? targetsBetween(sighted, place, TRIGGER, Math.min(BAND_END, range))
      : [];
    return this.nearList;
  }

  /** Whether something in range is close enough to bring the machine, wherever it is by now, into action. */
  isTriggered(machine: Point): boolean {
    const { sighted, place, range } = this;
    if (machine.x === place.x && machine.y === place.y) {
      return isTriggeredAt(sighted, place, range, this.blind);
    }
    return targetsBetween(sighted, place, 0, range).some((target) => isWithin(target, machine, TRIGGER));
  }
}

/** The first target that a machine may attack now. */
export function firstTarget(
  machine: Machine,
  targets: MachineTargets,
  range: number,
  filterShield: boolean,
): ShotTarget | null {
  const { all } = targetsOf(machine, targets);
  // Dogs and drones fire at their nearest target.
  if (!MACHINE_GUNS[machine.modernRole]) return nearestTarget(all, machine, 0, range);
  if (!isTriggeredAt(all, machine, range, filterShield && machine.modernRole === 'shield')) return null;
  return nearestTarget(all, machine, TRIGGER, Math.min(BAND_END, range));
}

/** Whether a machine of a faction would have a first target. */
export function hasTarget(machine: Machine, targets: MachineTargets, range: number): boolean {
  const { all } = targetsOf(machine, targets);
  return (
    isTriggeredAt(all, machine, range, false) &&
    hasTargetBetween(all, machine, TRIGGER, Math.min(BAND_END, range))
  );
}

/** What a drone drops its bomb on: the nearest laboratory, else the nearest vehicle. */
export function bombTarget(
  s: BattleState,
  drone: Machine,
  targets: MachineTargets,
  range: number,
): ShotTarget | null {
  const seen = targetsOf(drone, targets);
  seen.prey ??= {
    laboratories: fileTargets(
      s,
      seen.all.entries.filter((target) => target.labId),
    ),
    vehicles: fileTargets(
      s,
      seen.all.entries.filter((target) => target.type === 'vehicle'),
    ),
  };
  const { laboratories, vehicles } = seen.prey;
  return nearestTarget(laboratories, drone, 0, range) ?? nearestTarget(vehicles, drone, 0, range);
}

/** Whether something is close enough to bring a faction's machine into action. */
function isTriggeredAt(sighted: SightedTargets, place: Point, range: number, blind: boolean): boolean {
  const reach = Math.min(TRIGGER, range);
  if (hasTargetBetween(sighted, place, blind ? SHIELD_BLIND : 0, reach)) return true;
  // At the feet of its shield it only sees what drives or flies.
  const isSeen = ({ type, flying }: ShotTarget) => type === 'vehicle' || flying;
  return blind && targetsBetween(sighted, place, 0, SHIELD_BLIND).some(isSeen);
}

/** A moto only fires at the distant ones of its targets; everybody else at all of them. */
export function patrolTargets<T extends Point>(machine: Machine, list: readonly T[]): readonly T[] {
  return machine.modernRole === 'moto' ? list.filter((target) => isDistant(machine, target)) : list;
}

export function isDistant(machine: Machine, target: Point): boolean {
  const dx = target.x - machine.x;
  const dy = target.y - machine.y;
  const squared = dx * dx + dy * dy;
  return squared >= TRIGGER * TRIGGER && squared <= BAND_END * BAND_END;
}

/** A moto gives each round of a magazine to a target of its own, as long as there are several. */
export function motoTarget(moto: Machine, list: readonly ShotTarget[]): ShotTarget | null {
  if (!moto.machineAmmo) return list[0] ?? null;
  const fresh = list.find((target) => !moto.motoFiredTargets?.includes(target.id));
  return fresh ?? (list.length === 1 ? list[0] : null);
}

function targetsOf(machine: Machine, targets: MachineTargets): TeamTargets {
  return targets[machine.team === 1 ? 1 : 0];
}
