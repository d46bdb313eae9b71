import type { BattleState } from '../records/battleTypes';
import type { BattlePage } from './pageState';

/** Asks for a prompt frame. A suspended battle gets none, so input never starts it again; a replay does. */
export function wake(page: BattlePage): void {
  if (!page.battleQuiet || page.state.isReplay) page.framePump.wake();
}

/** The next frame refreshes the readouts, without waiting for their turn. */
export function refreshReadouts(page: BattlePage): void {
  page.readoutsDue = true;
}

/** The next frame lays the view out anew and draws all of it. */
export function redrawView(page: BattlePage): void {
  page.viewDirty = true;
}

/** The battle that is really computed: below the view of a local drill stands a battle of its own. */
export function simulatedBattle(page: BattlePage): BattleState {
  return page.state.localSession?.raw ?? page.state;
}

/** A battle that somebody else computes; the page only shows what it receives. */
export function isServerBattle(state: BattleState): boolean {
  return Boolean(state.network) && !state.localSession;
}
