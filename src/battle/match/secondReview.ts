/*
 * Runs the periodic review of tactics, enemy fire and waiting support orders, paced by
 * nextTacticCheck.
 */
import type { BattleState } from '../../records/battleTypes';
import { enemyFire } from '../fire/fixedContacts';
import { aiView } from '../officers/aiGroups';
import { sync } from '../state/commandView';
import { deploySupport } from '../support/supportSupply';
import { tactics } from '../tactics/reviewFormations';

/** What happens once a second of battle time, without drift whatever the size of a step. */
export function reviewSecond(s: BattleState): void {
  if (s.elapsed + 1e-8 < s.nextTacticCheck) return;
  // Counts from the due time, not from elapsed: a review due at 5 that runs at 5.03 is followed by
  // one at 6.
  s.nextTacticCheck += 1;
  tactics(s);
  if (s.aiEnabled) {
    const view = aiView(s);
    tactics(view);
    sync(s, view);
  }
  enemyFire(s);
  placePendingSupport(s);
}

function placePendingSupport(s: BattleState): void {
  if (s.pendingSupport.length === 0) return;
  // An order that could not be deployed stays in the list and is tried again at the next review.
  s.pendingSupport = s.pendingSupport.filter((order) => !deploySupport(s, order, order.team ?? 0));
}
