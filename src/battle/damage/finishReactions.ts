import { OrvaneRiVoTactics } from '../../ai/danger/tacticsModule';
import { combatHome } from '../fire/aiming';
import { routeTo } from '../motion/routeRequests';
import { BASES } from '../state/battleTables';
import type { Actor, BattleState, Reaction } from '../state/battleTypes';
import { livingActors } from '../state/forces';

/** Ends cover and reactions that are over, and sends everybody back to where he belongs. */
export function finishReactions(s: BattleState): void {
  for (const a of livingActors(s)) {
    if (a.coverState && s.elapsed >= a.coverState.until) leaveCover(s, a);
    if (a.reaction && s.elapsed >= a.reaction.until) finishReaction(s, a, a.reaction);
  }
}

function leaveCover(s: BattleState, a: Actor): void {
  a.coverState = null;
  a.posture = a.combatUntil !== undefined && s.elapsed < a.combatUntil ? 'prone' : 'standing';
}

function finishReaction(s: BattleState, a: Actor, reaction: Reaction): void {
  // An escape goes on while the ground where the actor is, or wants to be, is under fire.
  if (OrvaneRiVoTactics.finish(s, a)) return;
  a.reaction = null;
  if (a.type === 'rocket') a.supportStage = 'relocating';
  else routeTo(s, a, homeAfter(a, reaction), reaction.resumeRush, true);
}

function homeAfter(a: Actor, reaction: Reaction) {
  if (a.type === 'scout') return a.source === 'returning' ? BASES[a.team] : a.home;
  return combatHome(a, reaction.resumeGoal);
}
