import type { PerTeam, Team } from '../../records/battleTypes';
import {
  enterPlace,
  fileColumn,
  filePlaces,
  newColumn,
  type PlaceGrid,
} from '../../rules/collision/placeGrid';
import { activeTarget, armored, isPerson, knownTo, teamOf } from './combatTargets';
import type { Opponents, Target, TargetList } from './targetList';

/** What a shooter tells apart. */
export const TargetKind = { Barracks: 0, Heavy: 1, Tank: 2, Armor: 3, Person: 4, Laboratory: 5, Other: 6 };

export const ARMOR_KINDS = [TargetKind.Heavy, TargetKind.Tank, TargetKind.Armor] as const;

export function opponentsOf(targets: TargetList, team: Team): Opponents {
  targets.opponents ??= listOpponents(targets);
  return targets.opponents[team];
}

/** The opponents of one kind by place, or null when there are none. */
export function opponentGrid(targets: TargetList, team: Team, kind: number): PlaceGrid | null {
  const { listed, grids } = opponentsOf(targets, team);
  if (listed[kind].length === 0) return null;
  const file = kind >= TargetKind.Heavy && kind <= TargetKind.Person ? fileActors : filePlaces;
  const grid = grids[kind] ?? file(targets.entries, listed[kind]);
  grids[kind] = grid;
  return grid;
}

/** Only in use while actors are being filed. */
const standing = newColumn(2048);

/** Like `filePlaces`, but reads nothing except actors, and so quickly. */
export function fileActors(
  entries: readonly Target[],
  listed: readonly number[],
  finest?: number,
): PlaceGrid {
  standing.count = 0;
  for (const place of listed) {
    const a = entries[place];
    enterPlace(standing, place, a.x, a.y);
  }
  return fileColumn(standing, finest);
}

function listOpponents({ entries, firstActor, endOfActors }: TargetList): PerTeam<Opponents> {
  const opponents: PerTeam<Opponents> = [nobody(), nobody()];
  for (let place = 0; place < firstActor; place++) listOpponent(opponents, entries[place], place);
  for (let place = firstActor; place < endOfActors; place++) {
    // Most of them are on the wrong side or unseen, which is asked here, where nothing but actors is read.
    const a = entries[place];
    if ((a.team === 0 ? a.enemyKnown : a.known) === true) listOpponent(opponents, a, place);
  }
  for (let place = endOfActors; place < entries.length; place++)
    listOpponent(opponents, entries[place], place);
  return opponents;
}

function listOpponent(opponents: PerTeam<Opponents>, t: Target, place: number): void {
  const team = teamOf(t) === 0 ? 1 : 0;
  if (knownTo(t, team) && activeTarget(t)) opponents[team].listed[kindOf(t)].push(place);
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
