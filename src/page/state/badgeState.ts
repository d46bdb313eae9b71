import type { BattleState, Point } from '../../records/battleTypes';

/** Stands on its point: x is the middle, y the bottom. Pixels of the map shell. */
export interface BadgeRect extends Point {
  width: number;
  height: number;
}

/** A badge on display. What was written to it last spares the page the same writes in every frame. */
export interface Badge extends BadgeRect {
  /** "f:" and the regiment, or "r:" and the launcher. */
  readonly key: string;
  readonly button: HTMLButtonElement;
  /** Its turn among badges of one width. */
  readonly order: number;
  /** Its size, and the size of the view in which it was measured. */
  geometry: BadgeGeometry | null;
  /** Of an officer's badge: a second tap takes the regiment over. Null before the first pass. */
  takeover: boolean | null;
  /** Of a launcher's badge: all that it shows. */
  content: string;
}

export interface BadgeGeometry {
  width: number;
  height: number;
  layoutWidth: number;
  layoutHeight: number;
}

/** When the badges over the regiments show, and where they stand. Page times in ms. */
export interface BadgeState {
  badgeActivity: number;
  badgeTapUntil: number;
  badgeTapTouch: boolean;
  badgePointerInside: boolean;
  badgeChoiceAnchor: Point | null;
  /** The regiments' badges in the order of the regiments, then those of the launchers. */
  badges: Badge[];
  /** By the badge's key: where its first placement moved the badge. */
  badgeOffsets: Map<string, Point>;
  badgeLayoutState: BattleState | null;
  /** The set of badges last built; empty forces the next pass to build them. */
  badgeKey: string;
  lastBadgeUpdate: number;
  /** By laboratory: its health at the last pass, and when it was last hit. */
  labDamage: Map<string, { health: number; at: number }>;
}

export function badgeState(): BadgeState {
  return {
    badgeActivity: Number.NEGATIVE_INFINITY,
    badgeTapUntil: 0,
    badgeTapTouch: false,
    badgePointerInside: false,
    badgeChoiceAnchor: null,
    badges: [],
    badgeOffsets: new Map(),
    badgeLayoutState: null,
    badgeKey: '',
    lastBadgeUpdate: Number.NEGATIVE_INFINITY,
    labDamage: new Map(),
  };
}
