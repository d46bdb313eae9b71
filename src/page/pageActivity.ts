import type { BattleState } from '../records/battleTypes';
import { showResume } from '../session/localSave';
import type { BattlePage } from './pageState';

/** Asks for a prompt frame. A suspended battle gets none, so input never starts it again; a replay does. */
export function wake(page: BattlePage): void {
  if (!page.battleQuiet || page.state.isReplay) page.framePump.wake();
}

/** The next frame fits the view to the map shell again. */
export function resize(page: BattlePage): void {
  page.viewDirty = true;
}

/** The only way out of the quiet state. The time that went by meanwhile is never stepped. */
export function activateBattle(page: BattlePage): void {
  page.quietState = null;
  showResume(page);
  page.battleQuiet = false;
  restartClock(page);
  page.audio?.activate();
  wake(page);
}

export function restartClock(page: BattlePage): void {
  page.previous = performance.now();
  page.accumulator = 0;
}

/** Releases a battle that is no longer shown and that nobody keeps. */
export function disposeState(page: BattlePage, battle: BattleState): void {
  if (!battle.localSession) {
    page.M.dispose(battle);
    return;
  }
  // The drill disposes of the battle below its view, but the recording belongs to the view.
  finishRecording(page, battle);
  battle.localSession.dispose();
}

export function finishRecording(page: BattlePage, battle: BattleState): void {
  try {
    page.historyUI?.archive.finish(battle);
  } catch (error) {
    console.warn('回看保存未完成', error);
  }
}

/** The battle that is really computed: below the view of a local drill stands a battle of its own. */
export function simulatedBattle(page: BattlePage): BattleState {
  return page.state.localSession?.raw ?? page.state;
}

/** A battle that somebody else computes; the page only shows what it receives. */
export function isServerBattle(state: BattleState): boolean {
  return Boolean(state.network) && !state.localSession;
}
