import { filePlaces, type PlaceGrid } from '../../rules/collision/placeGrid';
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

/** What a shooter tells apart. */
export const TargetKind = { Barracks: 0, Heavy: 1, Tank: 2, Armor: 3, Person: 4, Laboratory: 5, Other: 6 };

export const ARMOR_KINDS = [TargetKind.Heavy, TargetKind.Tank, TargetKind.Armor] as const;

/** What the units of a team can aim at: what is active, on the other side and seen. */
export interface Opponents {
  /** By kind: their places in the target list. */
  listed: number[][];
  grids: (PlaceGrid | null)[];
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
