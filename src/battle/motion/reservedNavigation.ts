/*
 * Offers routing and planning bound to the reserved rules, whatever profile the battle has set.
 */
import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { workQueue } from './pathQueue';
import { requestRoute } from './routeRequests';
import { reservedRules } from './routeRules';

export interface Navigation {
  routeTo(s: BattleState, a: Actor, p?: Point | null, rush?: boolean, urgent?: boolean): void;
  processPaths(s: BattleState, budget?: number): void;
}

export const OrvaneRiVoMobileNavigation = {
  create: (): Navigation => ({
    // Here urgency is an argument: true does what redirect does, false what routeTo does.
    routeTo: (s, a, p, rush = false, urgent = false) => requestRoute(reservedRules, s, a, p, rush, urgent),
    processPaths: (s, budget = 64) => workQueue(reservedRules, s, budget),
  }),
};
