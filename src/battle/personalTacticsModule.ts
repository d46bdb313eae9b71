/*
 * Bundles the strategy functions into one object and supplies the loadout rules that two of them
 * expect as an argument. Callers therefore plan and decide without knowing where those rules come
 * from.
 */
import type { PersonalTacticalApi } from '../ai/battleServices';
import { capabilities } from '../ai/strategy/capabilities';
import { cancel, decide } from '../ai/strategy/contactTactics';
import { maneuverStep } from '../ai/strategy/maneuvers';
import type { PlanRequest } from '../ai/strategy/planRequest';
import { strategicPlan } from '../ai/strategy/strategicPlan';
import type { BattleState, Formation, Point } from '../records/battleTypes';
import { profileFor } from '../rules/loadout/actorPersonalisation';
import { regimentTactic } from '../rules/loadout/regimentTactic';
import { tacticOrder } from '../rules/loadout/tacticTables';

const book = { profileFor, regimentTactic };

/** How officers plan and formations fight; joins the computer's strategy with what players have chosen. */
export const OrvaneRiVoPersonalTactics = {
  capabilities,
  // Adds the tactic order, so the caller passes only the request.
  strategicPlan: (request: PlanRequest) => strategicPlan(request, tacticOrder),
  maneuverStep,
  // Adds the book of profiles and regiment tactics as the last argument.
  decide: (s: BattleState, f: Formation, contact: Point | null, api: PersonalTacticalApi) =>
    decide(s, f, contact, api, book),
  cancel,
};
