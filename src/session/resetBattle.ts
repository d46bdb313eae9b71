import { OrvaneRiVoDesignModel } from '../battle/battleModel';
import { hideCleanupCue } from '../page/cleanupCue';
import { closeDialogs } from '../page/dialogs';
import { revealMarkers } from '../page/fullView';
import { isServerBattle } from '../page/pageActivity';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import { resetGuide } from '../screens/guide/beginnerGuide';
import { launchDialog } from './battleDialogs';
import { releaseShown } from './releaseBattle';
import { leaveReplay } from './replayBridge';
import { showResume } from './resumeButton';
import { showBattle } from './showBattle';

/** Ends the battle on display and shows what comes next. From a shared battle its player first goes to the room. */
export function resetMatch(page: BattlePage, show: (page: BattlePage) => void = launchDialog): void {
  leaveReplay(page);
  if (isServerBattle(page.state)) {
    resetGuide();
    page.lobbyUI?.open();
  } else {
    startAfresh(page);
    show(page);
  }
}

/** Puts a fresh battle in the place of the one on display, and leaves a shared one. */
export function startAfresh(page: BattlePage): void {
  leaveReplay(page);
  page.lobbyUI?.leaveBattle();
  page.quietState = null;
  showResume(page);
  closeDialogs('resultDialog');
  hideCleanupCue(page);
  element('demoPanel').hidden = true;
  releaseShown(page, page.state);
  showBattle(page, OrvaneRiVoDesignModel.create());
  page.performanceControls?.reset();
  revealMarkers(page);
}
