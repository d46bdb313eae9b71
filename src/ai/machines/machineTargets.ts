import type { BattleState, Point } from '../../battle/state/battleTypes';
import { SpatialIndex } from '../../rules/collision/spatialIndex';
import { isWithin, squaredDistance } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import type { ShotTarget } from '../battleServices';
import { MACHINE_GUNS, type Machine } from './machineCatalogue';

/** A faction's machines open fire once something comes this close, but only at what is further away … */
const TRIGGER = 500;
/** … and no further than this. */
const BAND_END = 700;

/** What a shield car lets come too close for its cannon, unless it drives or flies. */
const SHIELD_BLIND = 70;

/** What one side may shoot at during a tick. */
export interface TeamTargets {
  index: SpatialIndex<ShotTarget>;
  /** Laboratories and vehicles; filled when the first drone looks for a target for its bomb. */
  prey: SpatialIndex<ShotTarget> | null;
}

/** By team. */
export type MachineTargets = readonly [TeamTargets, TeamTargets];

export interface TargetLists {
  /** What the machine may attack now, nearest first. */
  near: ShotTarget[];
  /** All that is in range, in no particular order. */
  raw: ShotTarget[];
}

export function findMachineTargets(candidates: Iterable<ShotTarget>): MachineTargets {
  const left: ShotTarget[] = [];
  const right: ShotTarget[] = [];
  for (const target of candidates) {
    // Strongpoints have no team and count as the right side's.
    if ((target.team ?? 1) === 0) {
      if (target.enemyKnown) right.push(target);
    } else if (target.known) left.push(target);
  }
  return [
    { index: new SpatialIndex(left), prey: null },
    { index: new SpatialIndex(right), prey: null },
  ];
}

export function machineTargetable(s: BattleState, target: ShotTarget): boolean {
  if (target.alive === false || target.active === false) return false;
  if (target.airborne || target.type === 'aircraft') return false;
  return target.modernRole !== 'helicopter' || !due(s.elapsed, target.revealedUntil);
}

/**
 * The targets of a machine. Dogs and drones only look at their nearest one. `filterShield` spares a shield
 * car the soldiers at its feet.
 */
export function machineTargetLists(
  s: BattleState,
  machine: Machine,
  targets: MachineTargets,
  range: number,
  filterShield: boolean,
): TargetLists {
  if (!MACHINE_GUNS[machine.modernRole]) {
    const target = singleTarget(s, machine, targets, range);
    const list = target ? [target] : [];
    return { near: list, raw: list };
  }
  const blind = filterShield && machine.modernRole === 'shield';
  const raw: ShotTarget[] = [];
  const band: { target: ShotTarget; squared: number; order: number }[] = [];
  let triggered = false;
  targetsOf(machine, targets).index.visit(machine.x, machine.y, range, (target, order) => {
    const squared = squaredDistance(target, machine);
    if (squared > range * range || !machineTargetable(s, target)) return;
    if (blind && isTooClose(target, squared)) return;
    raw.push(target);
    if (squared <= TRIGGER * TRIGGER) triggered = true;
    if (isInBand(squared)) band.push({ target, squared, order });
  });
  if (!triggered) return { near: [], raw };
  band.sort((a, b) => a.squared - b.squared || a.order - b.order);
  return { near: band.map((entry) => entry.target), raw };
}

/** The first of the `near` targets, for machines that need no more than that. */
export function firstTarget(
  s: BattleState,
  machine: Machine,
  targets: MachineTargets,
  range: number,
  filterShield: boolean,
): ShotTarget | null {
  if (!MACHINE_GUNS[machine.modernRole]) return singleTarget(s, machine, targets, range);
  const blind = filterShield && machine.modernRole === 'shield';
  let first: ShotTarget | null = null;
  let firstSquared = Infinity;
  let firstOrder = Infinity;
  let triggered = false;
  targetsOf(machine, targets).index.visit(machine.x, machine.y, range, (target, order) => {
    const squared = squaredDistance(target, machine);
    if (squared > range * range) return;
    const nearer = isInBand(squared) && isBefore(squared, order, firstSquared, firstOrder);
    if (!nearer && (triggered || squared > TRIGGER * TRIGGER)) return;
    if (!machineTargetable(s, target) || (blind && isTooClose(target, squared))) return;
    if (squared <= TRIGGER * TRIGGER) triggered = true;
    if (!nearer) return;
    first = target;
    firstSquared = squared;
    firstOrder = order;
  });
  return triggered ? first : null;
}

/** Whether the machine of a faction would have a first target. */
export function hasTarget(s: BattleState, machine: Machine, targets: MachineTargets, range: number): boolean {
  let triggered = false;
  let inBand = false;
  return targetsOf(machine, targets).index.some(machine.x, machine.y, range, (target) => {
    const squared = squaredDistance(target, machine);
    if (squared > range * range || !machineTargetable(s, target)) return false;
    if (squared <= TRIGGER * TRIGGER) triggered = true;
    if (isInBand(squared)) inBand = true;
    return triggered && inBand;
  });
}

/** The nearest target of all; the first in the list among equals. */
function singleTarget(
  s: BattleState,
  machine: Machine,
  targets: MachineTargets,
  range: number,
): ShotTarget | null {
  let best: ShotTarget | null = null;
  let bestSquared = range * range;
  let bestOrder = Infinity;
  targetsOf(machine, targets).index.visit(machine.x, machine.y, range, (target, order) => {
    const squared = squaredDistance(target, machine);
    if (!isBefore(squared, order, bestSquared, bestOrder) || !machineTargetable(s, target)) return;
    best = target;
    bestSquared = squared;
    bestOrder = order;
  });
  return best;
}

/** What a drone drops its bomb on: the nearest laboratory, else the nearest vehicle. */
export function bombTarget(
  s: BattleState,
  drone: Machine,
  targets: MachineTargets,
  range: number,
): ShotTarget | null {
  let best: ShotTarget | null = null;
  let bestIsLab = false;
  let bestSquared = range * range;
  let bestOrder = Infinity;
  preyOf(targetsOf(drone, targets)).visit(drone.x, drone.y, range, (target, order) => {
    const isLab = target.labId !== undefined;
    if (bestIsLab && !isLab) return;
    const squared = squaredDistance(target, drone);
    if (squared > range * range || !machineTargetable(s, target)) return;
    if (isLab === bestIsLab && !isBefore(squared, order, bestSquared, bestOrder)) return;
    best = target;
    bestIsLab = isLab;
    bestSquared = squared;
    bestOrder = order;
  });
  return best;
}

/** Whether something in range is close enough to bring a faction's machines into action. */
export function isTriggered(machine: Point, { raw }: TargetLists): boolean {
  return raw.some((target) => isWithin(target, machine, TRIGGER));
}

/** A moto only fires at the distant ones of its targets; everybody else at all of them. */
export function patrolTargets<T extends Point>(machine: Machine, list: readonly T[]): readonly T[] {
  return machine.modernRole === 'moto' ? distantTargets(machine, list) : list;
}

/** Those that are still distant from where the machine has got to since the list was made. */
export function distantTargets<T extends Point>(machine: Machine, list: readonly T[]): readonly T[] {
  return list.filter((target) => isInBand(squaredDistance(target, machine)));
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

function preyOf(targets: TeamTargets): SpatialIndex<ShotTarget> {
  if (!targets.prey) {
    const prey: ShotTarget[] = [];
    for (const { item } of targets.index.entries) if (item.labId || item.type === 'vehicle') prey.push(item);
    targets.prey = new SpatialIndex(prey);
  }
  return targets.prey;
}

function isInBand(squared: number): boolean {
  return squared >= TRIGGER * TRIGGER && squared <= BAND_END * BAND_END;
}

function isTooClose(target: ShotTarget, squared: number): boolean {
  return squared < SHIELD_BLIND * SHIELD_BLIND && target.type !== 'vehicle' && !target.flying;
}

function isBefore(squared: number, order: number, otherSquared: number, otherOrder: number): boolean {
  return squared < otherSquared || (squared === otherSquared && order < otherOrder);
}
