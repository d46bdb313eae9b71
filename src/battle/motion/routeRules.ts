import type { BattleState, Point, Reaction } from '../../records/battleTypes';
import type { MovementType, RoutePlan } from '../../records/navigatorTypes';
import { plan } from '../../rules/battlefield/routePlanner';
import type { Zone } from '../../rules/battlefield/zoneFootprints';
import { safePlan } from '../../rules/navigation/safeRoutes';

/** Where the two ways of routing actors differ. Everything else is the same code. */
export interface RouteRules {
  /** Barracks stand in nobody's way; only goals are kept out of them. */
  barracksOpen(s: BattleState): boolean;
  /** Every route is given at once, without a look at the ground. */
  neverPlans(s: BattleState): boolean;
  /** What an ordinary request means to an actor that reacts to fire. */
  duringReaction(reaction: Reaction, point: Point, rush: boolean): void;
  plan(s: BattleState, from: Point, goal: Point, type: MovementType, avoid: readonly Zone[]): RoutePlan;
}

const openRules: RouteRules = {
  barracksOpen: (s) => s.barracksPassThrough,
  neverPlans: (s) => s.collisionMode === 'none' && !s.dangerRadius,
  // The actor takes up what it was doing before the blow.
  duringReaction() {},
  plan: (s, from, goal, type, avoid) => (s.dangerRadius ? safePlan : plan)(s.nav, from, goal, type, avoid),
};

/** The strict way of routing: barracks always block, and what isn't straight is always planned. */
export const reservedRules: RouteRules = {
  barracksOpen: () => false,
  neverPlans: () => false,
  // The actor heads for the latest request when its reaction ends.
  duringReaction(reaction, point, rush) {
    reaction.resumeGoal = { x: point.x, y: point.y };
    reaction.resumeRush = rush;
  },
  plan: (s, from, goal, type, avoid) => plan(s.nav, from, goal, type, avoid),
};

export function routeRules(s: BattleState): RouteRules {
  return s.navigationProfile === 'mobile-reserved' ? reservedRules : openRules;
}
