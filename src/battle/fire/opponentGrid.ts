/*
 * Sorts whatever a team may shoot at into a grid by place and notes the kind of each entry beside
 * it. The result is kept on the target list per team, so the entries are filed once, and someone
 * who is spotted or falls later does not change a grid already made.
 */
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
import { filePlaces, type PlaceGrid } from './placeGrid';

/** What a shooter tells apart. */
export const TargetKind = { Barracks: 0, Heavy: 1, Tank: 2, Armor: 3, Person: 4, Laboratory: 5, Other: 6 };

/** What the units of a team can aim at: what is active, on the other side and seen. */
export interface OpponentGrid extends PlaceGrid {
  /** Per slot: a `TargetKind`. */
  kinds: Uint8Array;
}

export function opponentGrid(targets: TargetList, team: Team): OpponentGrid {
  const opponents = targets.opponents[team] ?? fileOpponents(targets.entries, team);
  targets.opponents[team] = opponents;
  return opponents;
}

function fileOpponents(entries: readonly Target[], team: Team): OpponentGrid {
  const listed: number[] = [];
  for (let place = 0; place < entries.length; place++) {
    const t = entries[place];
    if (knownTo(t, team) && teamOf(t) !== team && activeTarget(t)) listed.push(place);
  }
  const grid = filePlaces(entries, listed);
  const kinds = new Uint8Array(listed.length);
  // Filing reorders the entries by cell, so a kind has to be looked up through `grid.places`;
  // going by `listed` would pair it with the wrong slot.
  for (let slot = 0; slot < kinds.length; slot++) kinds[slot] = kindOf(entries[grid.places[slot]]);
  return { ...grid, kinds };
}

function kindOf(t: Target): number {
  if (t.type === 'base') return TargetKind.Barracks;
  // The order of the tests decides: a `labId` counts only for what is neither a base, armoured nor
  // a person.
  if (armored(t)) {
    if (t.role === 'heavy') return TargetKind.Heavy;
    return t.role === 'tank' ? TargetKind.Tank : TargetKind.Armor;
  }
  if (isPerson(t)) return TargetKind.Person;
  return t.labId ? TargetKind.Laboratory : TargetKind.Other;
}
