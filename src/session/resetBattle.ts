import { OrvaneRiVoDesignModel } from '../battle/battleModel';
import { closeDialogs } from '../page/dialogs';
import { revealMarkers } from '../page/fullView';
import { hideCleanupCue } from '../page/notices';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import { launchDialog } from './battleDialogs';
import { releaseShown } from './releaseBattle';
import { leaveReplay } from './replayBridge';
import { showResume } from './resumeButton';
import { showBattle } from './showBattle';

/**
 * Puts a fresh battle in the place of the one on display and then shows what comes next. A shared battle is
 * left only when `replaceNetwork` says so; otherwise its player goes to the room.
 */
export function resetMatch(
  page: BattlePage,
  show: (page: BattlePage) => void = launchDialog,
  replaceNetwork = false,
): void {
  leaveReplay(page);
  globalThis.OrvaneRiVoGuide?.reset();
  const { network, localSession } = page.state;
  if (network && !localSession && !replaceNetwork) {
    page.lobbyUI?.open();
    return;
  }
  page.lobbyUI?.leaveBattle();
  page.quietState = null;
  showResume(page);
  closeDialogs('resultDialog');
  page.debrief?.reset();
  hideCleanupCue(page);
  element('demoPanel').hidden = true;
  releaseShown(page);
  showBattle(page, OrvaneRiVoDesignModel.create());
  page.performanceControls?.reset();
  revealMarkers(page);
  show(page);
}
