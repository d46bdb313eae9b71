/*
 * Goes through all indexed actors and clears their hazard and barracks notes; whoever was reacting
 * to a hazard gets back his earlier goal.
 */
import type { Actor, BattleState } from '../../records/battleTypes';

/** Makes every actor forget what it noted under the old rules of navigation. */
export function resetNavigationTests(s: BattleState): void {
  for (const a of s.actorIndex.values()) {
    // Must come before the flag is cleared, or the order would be lost.
    if (a.testHazardOrder) a.explicitHazardOrder = true;
    if (a.testHazardOrder) a.testHazardOrder = undefined;
    if (a.barracksExit) a.barracksExit = undefined;
    if (a.barracksInsideSince != null) a.barracksInsideSince = undefined;
    if (a.reaction?.hazard) endHazardReaction(a);
    a.hazardPending = null;
    a.hazardPassThrough = null;
  }
}

function endHazardReaction(a: Actor): void {
  if (!a.reaction) return;
  // Read before the reaction is dropped, as it holds what he resumes.
  const { resumeGoal, resumeRush } = a.reaction;
  a.goal = { x: resumeGoal.x, y: resumeGoal.y };
  a.avoidVision = resumeRush;
  a.reaction = null;
}
