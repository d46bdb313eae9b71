import type { BattleState, Point } from '../../records/battleTypes';
import {
  addFound,
  findBetween,
  isAnyBetween,
  type Nearest,
  newFound,
  searchNearest,
} from '../../rules/collision/nearestPlace';
import { fileColumn, type PlaceColumn, type PlaceGrid } from '../../rules/collision/placeGrid';
import { squaredDistance } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import type { ShotTarget } from '../battleServices';
import type { Machine } from './machineCatalogue';

/** What one side may shoot at during a tick. */
export interface SightedTargets {
  /** Everything that anybody can shoot at. */
  entries: readonly ShotTarget[];
  /** Whom a machine could hit when the tick began, by where he stood then. */
  grid: PlaceGrid;
  /** Machines act one after the other: frogs that have hopped since, and helicopters that have shown themselves. */
  stirred: Stirred[];
}

interface Stirred {
  place: number;
  /** The cell in which it is looked for until the tick is over. */
  column: number;
  row: number;
}

const CELL = 300;
/** Machines look far, so their cells are larger than those of soldiers. */
const CELL_OF_SEARCH = 128;

export function fileTargets(entries: readonly ShotTarget[], column: PlaceColumn): SightedTargets {
  return { entries, grid: fileColumn(column, CELL_OF_SEARCH), stirred: [] };
}

/** Whether an actor's enemies see it. */
export function isSeen({ team, known, enemyKnown }: ShotTarget): boolean {
  return (team === 0 ? enemyKnown : known) === true;
}

export function machineTargetable(s: BattleState, target: ShotTarget): boolean {
  if (target.alive === false || target.active === false) return false;
  if (target.airborne || target.type === 'aircraft') return false;
  return target.modernRole !== 'helicopter' || !due(s.elapsed, target.revealedUntil);
}

/** Lets the enemies of a machine see what it has done in its turn, which it began at `from`. */
export function stir(sighted: SightedTargets, machine: Machine, from: Point): void {
  if (!isSeen(machine)) return;
  const { entries, grid, stirred } = sighted;
  const place = entries.indexOf(machine);
  if (place < 0) return;
  const slot = grid.places.indexOf(place);
  if (slot >= 0) grid.xs[slot] = Number.POSITIVE_INFINITY;
  stirred.push({ place, column: Math.floor(from.x / CELL), row: Math.floor(from.y / CELL) });
}

/** One record for all searches. */
const nearest: Nearest = { place: -1, squaredDistance: 0 };

/** The nearest target between two distances; the first in the list among equals. */
export function nearestTarget(
  sighted: SightedTargets,
  from: Point,
  inner: number,
  outer: number,
): ShotTarget | null {
  const { entries, grid, stirred } = sighted;
  nearest.place = -1;
  nearest.squaredDistance = Number.POSITIVE_INFINITY;
  searchNearest(grid, from, outer, nearest, inner);
  for (const entry of stirred) {
    const squared = squaredDistance(entries[entry.place], from);
    if (squared > nearest.squaredDistance || !isBetween(squared, inner, outer)) continue;
    if (squared === nearest.squaredDistance && entry.place > nearest.place) continue;
    if (!isLookedFor(entry, from, outer)) continue;
    nearest.place = entry.place;
    nearest.squaredDistance = squared;
  }
  return nearest.place < 0 ? null : entries[nearest.place];
}

export function hasTargetBetween(
  { entries, grid, stirred }: SightedTargets,
  from: Point,
  inner: number,
  outer: number,
): boolean {
  if (isAnyBetween(grid, from, inner, outer)) return true;
  for (const entry of stirred) {
    const squared = squaredDistance(entries[entry.place], from);
    if (isBetween(squared, inner, outer) && isLookedFor(entry, from, outer)) return true;
  }
  return false;
}

/** What the last search for several found. */
const found = newFound();

/** All targets between two distances, in no order. */
export function targetsBetween(
  sighted: SightedTargets,
  from: Point,
  inner: number,
  outer: number,
): ShotTarget[] {
  search(sighted, from, inner, outer);
  const targets: ShotTarget[] = [];
  for (let i = 0; i < found.count; i++) targets.push(sighted.entries[found.places[i]]);
  return targets;
}

/**
 * The nearest of the wanted targets between two distances, at most so many: the nearest first, and the first in
 * the list among equals. Hundreds may be in reach of a machine that has five rounds, so they aren't sorted.
 */
export function nearestTargets(
  sighted: SightedTargets,
  from: Point,
  inner: number,
  outer: number,
  most: number,
  isWanted?: (target: ShotTarget) => boolean,
): ShotTarget[] {
  search(sighted, from, inner, outer);
  const { count, places, squaredDistances } = found;
  const targets: ShotTarget[] = [];
  for (let left = count; left > 0 && targets.length < most; left--) {
    let next = 0;
    for (let i = 1; i < count; i++) {
      if (squaredDistances[i] > squaredDistances[next]) continue;
      if (squaredDistances[i] < squaredDistances[next] || places[i] < places[next]) next = i;
    }
    squaredDistances[next] = Number.POSITIVE_INFINITY;
    const target = sighted.entries[places[next]];
    if (!isWanted || isWanted(target)) targets.push(target);
  }
  return targets;
}

/** Fills `found`, also with those who have stirred. */
function search({ entries, grid, stirred }: SightedTargets, from: Point, inner: number, outer: number): void {
  findBetween(grid, from, inner, outer, found);
  for (const entry of stirred) {
    const squared = squaredDistance(entries[entry.place], from);
    if (isBetween(squared, inner, outer) && isLookedFor(entry, from, outer))
      addFound(found, entry.place, squared);
  }
}

function isBetween(squared: number, inner: number, outer: number): boolean {
  return squared >= inner * inner && squared <= outer * outer;
}

function isLookedFor({ column, row }: Stirred, { x, y }: Point, range: number): boolean {
  return (
    column >= Math.floor((x - range) / CELL) &&
    column <= Math.floor((x + range) / CELL) &&
    row >= Math.floor((y - range) / CELL) &&
    row <= Math.floor((y + range) / CELL)
  );
}
