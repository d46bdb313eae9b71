import { wake } from '../page/pageActivity';
import type { BattlePage } from '../page/pageState';
import { showResume } from './resumeButton';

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

/** Whoever brings a drill back calls it: the session, which forgot it when the page was left, takes its commands again. */
export function rejoinDrill({ state, lobbyUI }: BattlePage): void {
  if (state.localSession) lobbyUI?.resumeLocal(state.localSession.access);
}
