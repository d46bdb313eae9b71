import type { ShotTarget } from '../../ai/battleServices';
import type { PerTeam } from '../../records/battleTypes';
import type { PlaceGrid } from '../../rules/collision/placeGrid';

export type Target = ShotTarget;

/**
 * Everything that can be shot at, in the order that breaks every tie. A list serves one pass; what is worked
 * out over it on first use stands here and goes with it.
 */
export class TargetList implements Iterable<Target> {
  readonly entries: readonly Target[];
  /**
   * The actors among them stand together, from the first up to the end, so that whoever looks at everybody can read
   * them apart from the few other targets.
   */
  readonly firstActor: number;
  readonly endOfActors: number;
  /** By team: what its units can aim at. */
  opponents: PerTeam<Opponents> | null = null;
  /** By team: the armour that its dogs go for. */
  armor: PerTeam<HuntedArmor> | null = null;
  /** By team: the enemy soldiers whom its grenades can reach. */
  readonly crowds: PerTeam<CrowdGrid | null> = [null, null];
  /** Strongpoints, buildings and the engineers at work. */
  sites: readonly Target[] | null = null;

  constructor(entries: readonly Target[], firstActor: number, endOfActors: number) {
    this.entries = entries;
    this.firstActor = firstActor;
    this.endOfActors = endOfActors;
  }

  [Symbol.iterator](): Iterator<Target> {
    return this.entries[Symbol.iterator]();
  }
}

/** What the units of a team can aim at: what is active, on the other side and seen. */
export interface Opponents {
  /** By kind: their places in the target list. */
  listed: number[][];
  grids: (PlaceGrid | null)[];
}

/** Armour that the dogs of a team know of, in the order of the target list. */
export interface HuntedArmor {
  /** Its places in the target list, and where it stands. */
  places: number[];
  xs: number[];
  ys: number[];
  /** By part of the field: the vehicles that a dog there can find to be the first within its range. */
  near: (number[] | undefined)[];
}

/** Seen enemy soldiers by place, and how many a grenade at each of them would catch. */
export interface CrowdGrid {
  people: PlaceGrid;
  /** The same soldiers in cells about as wide as a blast. */
  blasts: PlaceGrid;
  /** Per slot of `people`: the soldiers within the blast, himself included. */
  crowds: Uint16Array;
  /** Per cell: its largest crowd (0 before they are counted) and the first place in the list with one. */
  largest: Uint16Array;
  firstPlaces: Int32Array;
  /** Per cell: whether somebody lies there. */
  prone: Uint8Array;
}
