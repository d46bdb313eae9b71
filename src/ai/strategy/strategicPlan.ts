import type { OfficerIntent, OfficerPlan, Point } from '../../records/battleTypes';
import { offset } from '../../rules/bearings';
import { learnedTactics } from './capabilities';
import { walkManeuver } from './chooseManeuver';
import { briefOf, type PlanBrief, type PlanRequest } from './planRequest';
import { type Proposal, proposals } from './proposals';
import { assess, isRipe, type Situation } from './situation';

/** Seconds for which the others follow what their leader has planned. */
const INTENT_LIFE = 12;
/** Each officer has a strategy that he prefers, so that they don't all do the same. */
const ROLE_BONUS = 30;
const RAID_BONUS = 25;

/** Decides where an officer sends his formation, and how. Null when he may choose no strategy. */
export function strategicPlan(request: PlanRequest): OfficerPlan | null {
  const brief = briefOf(request);
  const situation = assess(brief);
  const plan = bestProposal(brief, situation);
  if (!plan) return null;
  const intent = isJoint(plan, brief, situation) ? leadersIntent(brief) : null;
  if (intent) {
    plan.goal = intent.goal;
    plan.command = intent.command;
    plan.strategy = intent.strategy;
  }
  const focus = { x: plan.goal.x, y: plan.goal.y };
  plan.goal = isJoint(plan, brief, situation) ? besideTheOthers(focus, brief, situation) : { ...focus };
  const step = walkManeuver(plan, focus, intent?.maneuver, brief, situation);
  if (step?.goal) {
    plan.goal = step.goal;
    plan.command = step.command;
    plan.tactic = step.tactic;
  }
  const { routeStage } = situation;
  const tactics = learnedTactics(brief.level, plan);
  return { ...plan, focus, routeStage, tactics, ...(step && { maneuver: step.state }) };
}

/** The proposal with the highest score; of equal ones that of the lower strategy. */
function bestProposal(brief: PlanBrief, situation: Situation): Proposal | null {
  const proposed = proposals(brief, situation);
  const role = proposed[(brief.number - 1) % proposed.length];
  let best: Proposal | null = null;
  for (const proposal of proposed) {
    if (proposal === role && proposal.strategy !== 4) proposal.score += ROLE_BONUS;
    if (proposal.strategy === 3 && isRipe(situation.objective)) proposal.score += RAID_BONUS;
    const better = !best || proposal.score > best.score;
    if (better || (proposal.score === best?.score && proposal.strategy < best.strategy)) best = proposal;
  }
  return best;
}

/** Attacks are made together, unless an arrow leads the formation on a way of its own. */
function isJoint({ strategy, command }: Proposal, { cooperation }: PlanBrief, { routePoint }: Situation) {
  if (cooperation <= 1 || strategy >= 6 || strategy === 4 || command === 'defend') return false;
  return strategy !== 3 || !routePoint;
}

/** What the leader of the cooperation group is about, if this formation is to follow. */
function leadersIntent({ allies, number, cooperation, now, enabled }: PlanBrief): OfficerIntent | null {
  const first = Math.floor((number - 1) / cooperation) * cooperation + 1;
  if (number === first) return null;
  const leader = allies.find((ally) => (ally.officerAI ? ally.number : ally.officerId) === first);
  const intent = leader?.officerIntent;
  if (!intent || now - intent.at >= INTENT_LIFE) return null;
  if (intent.strategy === 4 || intent.command === 'defend' || !enabled[intent.strategy - 1]) return null;
  return intent;
}

/** The group spreads out side by side, its leader a little behind. */
function besideTheOthers(focus: Point, { number, cooperation }: PlanBrief, { direction }: Situation): Point {
  const slot = (number - 1) % cooperation;
  return offset(focus, direction, slot === 0 ? -120 : 50, (slot - (cooperation - 1) / 2) * 150);
}
