import { leaveCommandCleanScreen } from '../map/cleanScreen/commandCleanScreen';
import { drawCommands, formationUI } from '../map/commands/commandPanel';
import { terrain } from '../map/ground/battlefieldGround';
import { buildFacilities } from '../map/ground/facilityElements';
import { clearFireMarks } from '../map/orders/rocketAreaMarks';
import { hideMarkerEditor } from '../map/signals/markerEditor';
import { forgetOpening } from '../map/view/battleViewReset';
import { clearCampView, fullMap } from '../map/view/viewControls';
import { hideDeploymentCue } from '../page/deploymentCue';
import { revealMarkers } from '../page/fullView';
import { hideCleanupCue } from '../page/notices';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import { closeDialogs, launchDialog } from './battleDialogs';
import { hostList } from './hosting/hostedLists';
import { forgetNetworkOpening } from './openingCue';
import { disposeState } from './releaseBattle';
import { leaveReplay } from './replayBridge';
import { showResume } from './resumeButton';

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
  dropOrderInput(page);
  dropCues(page);
  resetViewMachinery(page);
  if (!hostList(page).includes(page.state)) disposeState(page, page.state);
  page.state = page.M.create();
  drawFreshBattle(page);
  show(page);
}

function dropOrderInput(page: BattlePage): void {
  leaveCommandCleanScreen(page);
  hideMarkerEditor(page);
  page.orderPlacement.cancel();
  page.badgeOrderSelected = false;
}

function dropCues(page: BattlePage): void {
  hideDeploymentCue(page);
  forgetNetworkOpening(page);
  page.scene?.cinematic?.reset();
  hideCleanupCue(page);
  closeDialogs('resultDialog');
  page.debrief?.reset();
  page.resultPresented = false;
}

function resetViewMachinery(page: BattlePage): void {
  page.fogStamp = '';
  page.overlayStamp = '';
  page.audio?.reset();
  page.scene?.resetEffects(0);
  page.cameraDirector.reset();
  forgetOpening(page);
}

function drawFreshBattle(page: BattlePage): void {
  page.performanceControls?.reset();
  terrain(page);
  page.scene?.refreshTexture(true);
  clearFireMarks(page);
  page.badgeKey = '';
  page.eventCursor = 0;
  clearCampView(page);
  for (const id of ['eventJump', 'cameraBack']) element(id, HTMLButtonElement).disabled = true;
  element('demoPanel').hidden = true;
  formationUI(page);
  buildFacilities(page);
  drawCommands(page);
  revealMarkers(page);
  fullMap(page);
}
