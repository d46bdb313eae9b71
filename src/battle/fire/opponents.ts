import { filePlaces, type PlaceGrid } from '../../rules/collision/placeGrid';
import type { PerTeam, Team } from '../state/battleTypes';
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

/** Armour that a team can aim at, in the order of the target list: its places there, and where it stands. */
export interface ArmorColumn {
  places: number[];
  xs: number[];
  ys: number[];
}

export function opponentsOf(targets: TargetList, team: Team): Opponents {
  targets.opponents ??= listOpponents(targets.entries);
  return targets.opponents[team];
}

/** The opponents of one kind by place, or null when there are none. */
export function opponentGrid(targets: TargetList, team: Team, kind: number): PlaceGrid | null {
  const { listed, grids } = opponentsOf(targets, team);
  if (listed[kind].length === 0) return null;
  const grid = grids[kind] ?? filePlaces(targets.entries, listed[kind]);
  grids[kind] = grid;
  return grid;
}

function listOpponents(entries: readonly Target[]): PerTeam<Opponents> {
  const opponents: PerTeam<Opponents> = [nobody(), nobody()];
  for (let place = 0; place < entries.length; place++) {
    const t = entries[place];
    const team = teamOf(t) === 0 ? 1 : 0;
    if (knownTo(t, team) && activeTarget(t)) opponents[team].listed[kindOf(t)].push(place);
  }
  return opponents;
}

/** Asked for in every step in which a dog looks round, and so without a look at anybody but the vehicles. */
export function armorOf(targets: TargetList, team: Team): ArmorColumn {
  targets.armor ??= lineUpArmor(targets.entries);
  return targets.armor[team];
}

function lineUpArmor(entries: readonly Target[]): PerTeam<ArmorColumn> {
  const armor: PerTeam<ArmorColumn> = [
    { places: [], xs: [], ys: [] },
    { places: [], xs: [], ys: [] },
  ];
  for (let place = 0; place < entries.length; place++) {
    const t = entries[place];
    if (!armored(t)) continue;
    const team = teamOf(t) === 0 ? 1 : 0;
    if (!knownTo(t, team) || !activeTarget(t)) continue;
    const { places, xs, ys } = armor[team];
    places.push(place);
    xs.push(t.x);
    ys.push(t.y);
  }
  return armor;
}

function nobody(): Opponents {
  const kinds = Object.values(TargetKind);
  return { listed: kinds.map(() => []), grids: kinds.map(() => null) };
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
