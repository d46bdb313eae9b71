/*
 * Swaps a recorded battle into the page and later puts the live one back. enterReplay packs the
 * live battle, its camera and its view flags into page.replayReturn; returnToBattle unpacks that
 * record and then clears it. The bridge object hands both to the history UI, and its functions
 * read the page at each call, so they follow a change of the battle on display. Other session code
 * ends a replay through leaveReplay, which asks the history UI.
 */
import { OrvaneRiVoDesignModel } from '../battle/battleModel';
import { forgetEffects } from '../map/view/battleViewReset';
import { jumpEvent } from '../map/view/eventCamera';
import { followEvents } from '../map/view/eventFollow';
import { fogChanged } from '../map/view/pictureChanges';
import { fullMap } from '../map/view/viewControls';
import { askForGoals, showDeploymentCue } from '../page/deploymentCue';
import { isOpen, showDialog } from '../page/dialogs';
import type { HistoryBridge, ReplayCameraMode } from '../page/handles/historyHandles';
import { redrawView, wake } from '../page/pageActivity';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import { status } from '../page/statusLine';
import type { BattleState } from '../records/battleTypes';
import { HEIGHT, WIDTH } from '../rules/battlefield/battlefieldLayout';
import type { RecordedCamera } from '../view/camera/cameraTypes';
import { activateBattle, rejoinDrill, restartClock } from './activateBattle';
import { updateUI } from './hud/hudPass';
import { pause } from './pauseBattle';
import { keepProgress, quietBattle } from './quietBattle';
import { showBattle } from './showBattle';

/** They lie over the battle and come back after the replay. */
const DIALOGS = ['launchDialog', 'deploymentDialog', 'gameLobbyDialog', 'offlineWorld', 'resultDialog'];

/** How a replay takes the screen and gives it back. */
export function replayBridge(page: BattlePage): HistoryBridge {
  return {
    model: OrvaneRiVoDesignModel,
    state: () => page.state,
    camera: (state) => recordedCamera(page, state),
    paused: () => page.paused,
    pause: (value) => pause(page, value),
    wake: () => wake(page),
    report: (message) => status(page, '回看', message, 'warning'),
    // A method's own name is not in scope inside its body, so this call reaches the imported
    // fogChanged and does not recurse.
    fogChanged() {
      fogChanged(page);
      wake(page);
    },
    enter: (replay, wasPaused) => enterReplay(page, replay, wasPaused),
    leave: () => returnToBattle(page),
    seeked: () => forgetEffects(page),
    pose(camera) {
      page.camera.focus(camera, camera.zoom);
      redrawView(page);
    },
    mode: (value) => changeCamera(page, value),
  };
}

/** Ends a replay that is shown; whatever replaces or resumes the battle on display calls it first. */
export function leaveReplay(page: BattlePage): void {
  page.historyUI?.leaveReplay();
}

/** Only the battle on display has a camera of its own. */
function recordedCamera({ camera, state }: BattlePage, recorded: BattleState): RecordedCamera {
  // Compared by identity: the page's camera belongs to this one state object. A different state
  // gets a fixed view on the middle of the field at zoom 1.
  if (recorded === state) return camera.snapshot();
  return { x: WIDTH / 2, y: HEIGHT / 2, zoom: 1, pitch: 90, yaw: 0 };
}

function enterReplay(page: BattlePage, replay: BattleState, wasPaused: boolean): void {
  const live = page.state;
  // Has to come before showBattle, while the page still holds the live battle.
  keepProgress(page);
  // Taken before anything below changes these values: the open dialogs are about to be closed, and
  // the view flags and event following overwritten. The paused value is the caller's, not the
  // page's.
  page.replayReturn = {
    state: live,
    battleQuiet: page.battleQuiet,
    paused: wasPaused,
    camera: page.camera.snapshot(),
    openingCamera: page.openingCamera,
    openingAutoAt: page.openingAutoAt,
    battleViewStarted: page.battleViewStarted,
    resultPresented: page.resultPresented,
    autoEventsCancelled: page.autoEventsCancelled,
    manualEventFollow: page.manualEventFollow,
    mapReturn: page.mapReturn,
    cameraReturn: page.cameraReturn,
    latestEvent: page.latestEvent,
    eventFollow: element('eventFollow', HTMLInputElement).checked,
    compared: page.debrief?.active === true,
    dialogs: DIALOGS.filter(isOpen),
  };
  page.historyUI?.archive.suspend(live);
  for (const id of page.replayReturn.dialogs) element(id, HTMLDialogElement).close();
  // Its buttons are about the battle behind the replay.
  element('demoPanel').hidden = true;

  showBattle(page, replay);
  page.battleViewStarted = true;
  // presentResult raises this flag once it has shown an ending. Here it marks the replay's ending
  // as already told; the live battle's own value comes back from the record.
  page.resultPresented = true;
  followEvents(page, false);
  // The bar stays out of the picture until it is wanted, and with it the only way back.
  showDeploymentCue(page, '点击地图显示回放控制', 'Tap the map for the controls', 3000);
  document.body.classList.add('replay-mode');
  pause(page, false);
  activateBattle(page);
  redrawView(page);
}

function returnToBattle(page: BattlePage): void {
  const { replayReturn } = page;
  // No record means that no replay is shown, so a repeated call changes nothing.
  if (!replayReturn) return;
  // What is left in view goes onto the page under the same names. The fields picked out here need
  // their own handling: camera, for one, is a snapshot and would replace the page's camera object.
  // A field added to the record lands on the page unless it is picked out too.
  const { state, battleQuiet, paused, camera, eventFollow, compared, dialogs, ...view } = replayReturn;
  showBattle(page, state);
  page.historyUI?.archive.resume(state);
  // The two buttons below are set from latestEvent and cameraReturn, so these must be back on the
  // page first.
  Object.assign(page, view);
  element('eventFollow', HTMLInputElement).checked = eventFollow;
  element('eventJump', HTMLButtonElement).disabled = page.latestEvent === null;
  element('cameraBack', HTMLButtonElement).disabled = page.cameraReturn === null;
  page.camera.focus(camera, camera.zoom);
  document.body.classList.remove('replay-mode');
  pause(page, paused);
  restartClock(page);
  page.replayReturn = null;
  askForGoals(page);
  if (battleQuiet) quietBattle(page);
  // The session also forgets a drill behind a replay when its player looks at another tab.
  else rejoinDrill(page);
  redrawView(page);
  updateUI(page);
  // The debrief is opened again only if it was active before, with true for a battle that has no
  // result yet.
  if (compared) page.debrief?.open(!state.result);
  for (const id of dialogs) showDialog(id);
  wake(page);
}

function changeCamera(page: BattlePage, mode: ReplayCameraMode): void {
  // Only 'event' follows events, and it jumps to one at once. 'map' stops following and shows the
  // full map; another mode just stops following.
  const follows = mode === 'event';
  page.cameraDirector.reset();
  followEvents(page, follows, true);
  if (mode === 'map') fullMap(page);
  if (follows) jumpEvent(page);
}
