import { keepsEscaping } from '../../ai/danger/hazards';
import type { Actor, BattleState, Reaction } from '../../records/battleTypes';
import { combatHome } from '../fire/aiming';
import { redirect } from '../motion/routeRequests';
import { BASES } from '../state/battleTables';
import { engineersAtWork } from '../state/forces';

/** Ends cover and reactions that are over, and sends everybody back to where he belongs. */
export function finishReactions(s: BattleState): void {
  // List by list, because a common one would have to be put together in every step.
  finishAmong(s, s.units);
  finishAmong(s, s.enemies);
  finishAmong(s, s.scouts);
  finishAmong(s, s.supportUnits);
  finishAmong(s, s.autonomous);
  finishAmong(s, s.flights);
  finishAmong(s, s.airborneTeams);
  finishAmong(s, engineersAtWork(s));
}

function finishAmong(s: BattleState, actors: readonly Actor[]): void {
  for (const a of actors) {
    if (a.coverState && a.alive !== false && s.elapsed >= a.coverState.until) leaveCover(s, a);
    if (a.reaction && a.alive !== false && s.elapsed >= a.reaction.until) finishReaction(s, a, a.reaction);
  }
}

function leaveCover(s: BattleState, a: Actor): void {
  a.coverState = null;
  a.posture = a.combatUntil !== undefined && s.elapsed < a.combatUntil ? 'prone' : 'standing';
}

function finishReaction(s: BattleState, a: Actor, reaction: Reaction): void {
  // An escape goes on while the ground where the actor is, or wants to be, is under fire.
  if (keepsEscaping(s, a)) return;
  a.reaction = null;
  if (a.type === 'rocket') a.supportStage = 'relocating';
  else redirect(s, a, homeAfter(a, reaction), reaction.resumeRush);
}

function homeAfter(a: Actor, reaction: Reaction) {
  if (a.type === 'scout') return a.source === 'returning' ? BASES[a.team] : a.home;
  return combatHome(a, reaction.resumeGoal);
}
