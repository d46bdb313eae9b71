import { OrvaneRiVoDesignModel } from '../battle/battleModel';
import { leaveCommandCleanScreen } from '../map/cleanScreen/commandCleanScreen';
import { dropMarch } from '../map/orders/dropChoices';
import { dropOpeningPreparation } from '../map/view/battleViewReset';
import { isScreenClean } from '../page/cleanScreen';
import { hideDeploymentCue } from '../page/deploymentCue';
import { isServerBattle } from '../page/pageActivity';
import type { BattlePage } from '../page/pageState';
import { closePanel } from '../page/panelDismiss';
import { resetGuide } from '../screens/guide/beginnerGuide';
import { isFought, isHandedOver } from './hosting/hostedBattles';
import { renderDelegated } from './hosting/hostedLists';
import { updateUI } from './hud/hudPass';
import { writeSolo } from './localSave';
import { disposeState, finishRecording } from './releaseBattle';
import { showResume } from './resumeButton';
import { showBattle } from './showBattle';

/** Suspends the battle on display: every dialog does so first. Only `activateBattle` ends it. */
export function quietBattle(page: BattlePage): void {
  dropMarch(page);
  page.trail = null;
  keepProgress(page);
  stopPage(page);
  if (isServerBattle(page.state)) return;
  if (page.keptForRoom) keepForRoom(page);
  else if (!parkHosted(page)) becomeQuietState(page);
}

/** Whatever suspends or covers the battle on display calls it first: the page may never come back to it. */
export function keepProgress(page: BattlePage): void {
  const { state, account, rewardToken, battleQuiet } = page;
  if (state.result || state.isReplay) return;
  if (!isServerBattle(state)) {
    // Nothing changes while it rests, and by now another page may have saved a newer one.
    if (!battleQuiet && (state.phase === 'running' || state.phase === 'targeting')) writeSolo(page);
  } else if (rewardToken && !state.network?.spectator) {
    account.rememberProgress(rewardToken, state);
  }
}

function stopPage(page: BattlePage): void {
  closePanel();
  page.battleQuiet = true;
  page.paused = true;
  // In the clean screen no dialog can be seen.
  leaveCommandCleanScreen(page);
  if (isScreenClean()) page.performanceControls?.restoreClean();
  page.framePump.stop();
  page.audio?.sleep();
  page.accumulator = 0;
  resetGuide();
  page.orderPlacement.cancel();
  page.cameraDirector.cancel();
  dropOpeningPreparation(page);
  hideDeploymentCue(page);
  page.scene?.resetEffects(page.state.eventSequence);
}

/** The battle goes on behind the room screen, under the computer. */
function keepForRoom(page: BattlePage): void {
  writeSolo(page);
  if (page.state.delegated) page.hosting?.add(page.state);
}

/**
 * A battle under the computer goes on without being shown, and one whose player looks away waits there for him.
 * Answers false when it stays on display.
 */
function parkHosted(page: BattlePage): boolean {
  const { state, hosting, backgroundBattle: paused } = page;
  if (!hosting || !(paused ? isFought(state) : isHandedOver(state))) return false;
  if (!hosting.add(state, { paused })) return false;
  page.quietState = null;
  showResume(page);
  showBattle(page, OrvaneRiVoDesignModel.create());
  renderDelegated(page);
  if (!document.hidden) updateUI(page);
  return true;
}

/** The player can go on with it at once, without the save. */
function becomeQuietState(page: BattlePage): void {
  const { state, quietState } = page;
  const over = state.isReplay || state.result || state.phase === 'deployment' || state.phase === 'closed';
  if (over || state === quietState) return;
  if (quietState) {
    finishRecording(page, quietState);
    disposeState(page, quietState);
  }
  page.quietState = state;
  showResume(page);
}
