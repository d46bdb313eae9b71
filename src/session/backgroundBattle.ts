import { askForGoals } from '../page/deploymentCue';
import { isServerBattle } from '../page/pageActivity';
import type { BattlePage } from '../page/pageState';
import { activateBattle, rejoinDrill } from './activateBattle';
import { deploymentDialog } from './battleDialogs';
import { pause } from './pauseBattle';
import { quietBattle } from './quietBattle';
import { followOtherPages } from './restoreSolo';

/** Hiding the page and pausing the app may both come: the first counts. */
export function sendToBackground(page: BattlePage): void {
  if (!page.battleQuiet) {
    page.backgroundBattle = true;
    page.backgroundPaused = page.paused;
  }
  quietBattle(page);
}

/** The player is back. A battle that is being fought waits for his word; where nothing can be lost the page goes on. */
export function resumeBackgroundBattle(page: BattlePage): void {
  followOtherPages(page);
  if (!page.backgroundBattle) return;
  page.backgroundBattle = false;
  const { state, lobbyUI, backgroundPaused } = page;
  if (state.isReplay) {
    continueBattle(page, backgroundPaused);
    return;
  }
  const direct = globalThis.OrvDirectGame?.direct?.client;
  if (direct?.active) {
    if (direct.ready) continueBattle(page);
    return;
  }
  if (isServerBattle(state) && lobbyUI?.active) return;
  const safe = state.phase === 'targeting' || state.result !== null;
  if (!isServerBattle(state) && safe) continueBattle(page);
  else deploymentDialog(page);
}

function continueBattle(page: BattlePage, paused = false): void {
  rejoinDrill(page);
  activateBattle(page);
  pause(page, paused);
  askForGoals(page);
}
