import type { Team } from '../state/battleTypes';
import {
  activeTarget,
  armored,
  isPerson,
  knownTo,
  type Target,
  type TargetList,
  teamOf,
} from './combatTargets';
import { filePlaces, type PlaceGrid, rowAt, rowEnd, rowStart } from './placeGrid';

/** What a shooter tells apart. */
export const TargetKind = { Barracks: 0, Heavy: 1, Tank: 2, Armor: 3, Person: 4, Laboratory: 5, Other: 6 };

export const ARMOR_KINDS = [TargetKind.Heavy, TargetKind.Tank, TargetKind.Armor] as const;

/** What the units of a team can aim at: what is active, on the other side and seen. */
export interface Opponents {
  /** By kind: their places in the target list. */
  listed: number[][];
  grids: (PlaceGrid | null)[];
}

/** The nearest opponent that a search has found, so far. */
export interface Nearest {
  /** Its place in the target list, −1 for none. */
  place: number;
  squaredDistance: number;
}

export function opponentsOf(targets: TargetList, team: Team): Opponents {
  const opponents = targets.opponents[team] ?? listOpponents(targets.entries, team);
  targets.opponents[team] = opponents;
  return opponents;
}

/** The opponents of one kind by place, or null when there are none. */
export function opponentGrid(targets: TargetList, team: Team, kind: number): PlaceGrid | null {
  const { listed, grids } = opponentsOf(targets, team);
  if (listed[kind].length === 0) return null;
  const grid = grids[kind] ?? filePlaces(targets.entries, listed[kind]);
  grids[kind] = grid;
  return grid;
}

/**
 * Replaces `nearest` by an entry within the range that is nearer, or as near and earlier in the list. Looks
 * row by row outward from (x, y), and no further than the nearest found so far.
 */
export function searchNearest(grid: PlaceGrid, x: number, y: number, range: number, nearest: Nearest): void {
  const { cellSize, rows } = grid;
  const own = rowAt(grid, y);
  searchRow(grid, own, x, y, range, nearest);
  for (let row = own + 1; row < rows; row++) {
    if (isBeyond(row * cellSize - y, range, nearest)) break;
    searchRow(grid, row, x, y, range, nearest);
  }
  for (let row = own - 1; row >= 0; row--) {
    if (isBeyond(y - (row + 1) * cellSize, range, nearest)) break;
    searchRow(grid, row, x, y, range, nearest);
  }
}

function isBeyond(gap: number, range: number, { squaredDistance }: Nearest): boolean {
  return gap > range || gap * gap > squaredDistance;
}

function searchRow(
  grid: PlaceGrid,
  row: number,
  x: number,
  y: number,
  range: number,
  nearest: Nearest,
): void {
  // The margin keeps those who are exactly as near.
  const reach = Math.min(range, Math.sqrt(nearest.squaredDistance) + 0.001);
  const { places, xs, ys } = grid;
  const end = rowEnd(grid, row, x, reach);
  for (let slot = rowStart(grid, row, x, reach); slot < end; slot++) {
    const dx = xs[slot] - x;
    const dy = ys[slot] - y;
    const distance = dx * dx + dy * dy;
    if (distance > nearest.squaredDistance || distance > range * range) continue;
    if (distance === nearest.squaredDistance && places[slot] > nearest.place) continue;
    if (Math.abs(dx) > range || Math.abs(dy) > range) continue;
    nearest.place = places[slot];
    nearest.squaredDistance = distance;
  }
}

function listOpponents(entries: readonly Target[], team: Team): Opponents {
  const listed: number[][] = Object.values(TargetKind).map(() => []);
  for (let place = 0; place < entries.length; place++) {
    const t = entries[place];
    if (teamOf(t) !== team && knownTo(t, team) && activeTarget(t)) listed[kindOf(t)].push(place);
  }
  return { listed, grids: listed.map(() => null) };
}

function kindOf(t: Target): number {
  if (t.type === 'base') return TargetKind.Barracks;
  if (armored(t)) {
    if (t.role === 'heavy') return TargetKind.Heavy;
    return t.role === 'tank' ? TargetKind.Tank : TargetKind.Armor;
  }
  if (isPerson(t)) return TargetKind.Person;
  return t.labId ? TargetKind.Laboratory : TargetKind.Other;
}
