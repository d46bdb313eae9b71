import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { plan } from '../../rules/battlefield/routePlanner';
import { workQueue } from './pathQueue';
import { requestRoute } from './routeRequests';
import type { RouteRules } from './routeRules';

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

export interface Navigation {
  routeTo(s: BattleState, a: Actor, p?: Point | null, rush?: boolean, urgent?: boolean): void;
  processPaths(s: BattleState, budget?: number): void;
}

export const OrvaneRiVoMobileNavigation = {
  create: (): Navigation => ({
    routeTo: (s, a, p, rush = false, urgent = false) => requestRoute(reservedRules, s, a, p, rush, urgent),
    processPaths: (s, budget = 64) => workQueue(reservedRules, s, budget),
  }),
};
