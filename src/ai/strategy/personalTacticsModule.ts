/*
 * Gathers the tactics functions in one object, where followTactic is called decide and
 * cancelTactic is called cancel.
 */
import { capabilities } from './capabilities';
import { cancelTactic, followTactic } from './contactTactics';
import { maneuverStep } from './maneuvers';
import { strategicPlan } from './strategicPlan';

export const OrvaneRiVoPersonalTactics = {
  capabilities,
  strategicPlan,
  maneuverStep,
  decide: followTactic,
  cancel: cancelTactic,
};
