import type { BattleState, Point } from '../../battle/state/battleTypes';

/** When the badges over the regiments show, and where they stand. Page times in ms. */
export interface BadgeState {
  badgeActivity: number;
  badgeTapUntil: number;
  badgeTapTouch: boolean;
  badgePointerInside: boolean;
  badgeChoiceAnchor: Point | null;
  /** By "f:" and regiment or "r:" and launcher: where its first placement moved the badge. */
  badgeOffsets: Map<string, Point>;
  badgeLayoutState: BattleState | null;
  /** The set of badges last built; empty forces the next pass to build them. */
  badgeKey: string;
  lastBadgeUpdate: number;
}

export function badgeState(): BadgeState {
  return {
    badgeActivity: Number.NEGATIVE_INFINITY,
    badgeTapUntil: 0,
    badgeTapTouch: false,
    badgePointerInside: false,
    badgeChoiceAnchor: null,
    badgeOffsets: new Map(),
    badgeLayoutState: null,
    badgeKey: '',
    lastBadgeUpdate: Number.NEGATIVE_INFINITY,
  };
}
