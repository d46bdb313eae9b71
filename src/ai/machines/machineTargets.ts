import type { BattleState, Point } from '../../records/battleTypes';
import { enterPlace, newColumn, type PlaceColumn } from '../../rules/collision/placeGrid';
import { isWithin } from '../../rules/distances';
import type { ShotTarget } from '../battleServices';
import { MACHINE_GUNS, type Machine, spec } from './machineCatalogue';
import {
  fileTargets,
  hasTargetBetween,
  isSeen,
  machineTargetable,
  nearestTarget,
  nearestTargets,
  type SightedTargets,
  targetsBetween,
} from './sightedTargets';

/** A faction's machines open fire once something comes this close, but only at what is further away … */
const TRIGGER = 500;
/** … and no further than this. */
const BAND_END = 700;

/** No machine gives more targets a round of their own. */
const SHARED_ROUNDS = 5;

/** What a shield car lets come too close for its cannon, unless it drives or flies. */
const SHIELD_BLIND = 70;

/** What one side may shoot at during a tick. */
export interface TeamTargets {
  all: SightedTargets;
  /** For the bombs of the drones. */
  laboratories: SightedTargets;
  vehicles: SightedTargets;
}

/** By team. */
export type MachineTargets = readonly [TeamTargets, TeamTargets];

interface TeamColumns {
  all: PlaceColumn;
  laboratories: PlaceColumn;
  vehicles: PlaceColumn;
}

/** By team. Only read while the targets of a tick are being listed. */
const columns = [0, 1].map(() => ({ all: newColumn(), laboratories: newColumn(), vehicles: newColumn() }));

export function findMachineTargets(s: BattleState, entries: readonly ShotTarget[]): MachineTargets {
  for (const { all, laboratories, vehicles } of columns) all.count = laboratories.count = vehicles.count = 0;
  for (let place = 0; place < entries.length; place++) {
    const target = entries[place];
    // Nearly all are actors.
    if (target.alive === undefined) listSite(target, place);
    else if (isSeen(target) && machineTargetable(s, target)) listActor(target, place);
  }
  return [fileTeam(entries, columns[0]), fileTeam(entries, columns[1])];
}

function listActor({ team, type, x, y }: ShotTarget, place: number): void {
  const { all, vehicles } = columns[team === 0 ? 1 : 0];
  enterPlace(all, place, x, y);
  if (type === 'vehicle') enterPlace(vehicles, place, x, y);
}

/** Strongpoints have no team and count as the right side's. */
function listSite(site: ShotTarget, place: number): void {
  if (site.active === false || !(site.team === 0 ? site.enemyKnown : site.known)) return;
  const { all, laboratories } = columns[site.team === 0 ? 1 : 0];
  enterPlace(all, place, site.x, site.y);
  if (site.labId) enterPlace(laboratories, place, site.x, site.y);
}

function fileTeam(entries: readonly ShotTarget[], { all, laboratories, vehicles }: TeamColumns): TeamTargets {
  return {
    all: fileTargets(entries, all),
    laboratories: fileTargets(entries, laboratories),
    vehicles: fileTargets(entries, vehicles),
  };
}

/**
 * The nearest that a machine on patrol may attack now, as many as it has rounds to share out. It looked round at
 * `from`: a frog that has hopped on since only wants what is still distant.
 */
export function nearTargets(machine: Machine, from: Point, targets: MachineTargets): ShotTarget[] {
  const { range } = spec(machine);
  const { all } = targetsOf(machine, targets);
  if (!isTriggeredAt(all, from, range, false)) return [];
  const isWanted = from === machine ? undefined : (target: ShotTarget) => isDistant(machine, target);
  return nearestTargets(all, from, TRIGGER, Math.min(BAND_END, range), SHARED_ROUNDS, isWanted);
}

/** Those with the given ids that it may attack now. */
export function chosenTargets(
  machine: Machine,
  ids: readonly string[],
  targets: MachineTargets,
): ShotTarget[] {
  const { range } = spec(machine);
  const { all } = targetsOf(machine, targets);
  if (!isTriggeredAt(all, machine, range, false)) return [];
  const near = targetsBetween(all, machine, TRIGGER, Math.min(BAND_END, range));
  return ids.flatMap((id) => near.find((target) => target.id === id) ?? []);
}

/** Whether something that was in range at `from` is close enough to bring the machine, where it is now, into action. */
export function isTriggered(machine: Machine, from: Point, targets: MachineTargets): boolean {
  const { range } = spec(machine);
  const { all } = targetsOf(machine, targets);
  if (machine.x === from.x && machine.y === from.y) return isTriggeredAt(all, from, range, false);
  return targetsBetween(all, from, 0, range).some((target) => isWithin(target, machine, TRIGGER));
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
export function bombTarget(drone: Machine, targets: MachineTargets, range: number): ShotTarget | null {
  const { laboratories, vehicles } = targetsOf(drone, targets);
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

function isDistant(machine: Machine, target: Point): boolean {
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
