import { clearSprites } from '../map/sprites/spriteCaches';
import { cameraInput } from '../map/view/cameraOwnership';
import { isServerBattle, simulatedBattle, wake } from '../page/pageActivity';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import { activateBattle, restartClock } from './activateBattle';
import { deploymentDialog } from './battleDialogs';
import { askForGoals } from './openingCue';
import { onPageHide, onPageShow } from './pageHide';
import { pause } from './pauseBattle';
import { quietBattle } from './quietBattle';

const PASSIVE = { capture: true, passive: true };
const WAKING = ['pointerdown', 'pointermove', 'pointerup', 'keydown', 'input', 'change', 'click', 'wheel'];
const TOUCHING = ['pointermove', 'pointerdown', 'wheel', 'keydown'];

/** What puts the page to sleep, wakes it, and tells it that somebody is there. */
export function installLifecycle(page: BattlePage): void {
  document.addEventListener('visibilitychange', () => onVisibility(page));
  window.addEventListener('pagehide', () => onPageHide(page));
  window.addEventListener('pageshow', (event) => onPageShow(page, event));
  onNative('orvane-native-pause', () => onNativePause(page));
  onNative('orvane-native-resume', () => onNativeResume(page));
  onNative('orvane-native-memory', () => freeMemory(page));
  for (const type of WAKING) document.addEventListener(type, () => wake(page), PASSIVE);
  for (const type of TOUCHING) document.addEventListener(type, (event) => onTouch(page, event), PASSIVE);
}

function onVisibility(page: BattlePage): void {
  page.framePump.stop();
  restartClock(page);
  if (document.hidden) sendToBackground(page);
  else resumeBackgroundBattle(page);
}

/** The app around the page speaks only to a phone's page. */
function onNative(type: string, listener: () => void): void {
  window.addEventListener(type, () => {
    if (globalThis.OrvaneRiVoMobile?.enabled) listener();
  });
}

function onNativePause(page: BattlePage): void {
  setAppPaused(true);
  sendToBackground(page);
}

function onNativeResume(page: BattlePage): void {
  setAppPaused(false);
  restartClock(page);
  resumeBackgroundBattle(page);
}

function setAppPaused(paused: boolean): void {
  if (globalThis.OrvaneRiVoMobile) globalThis.OrvaneRiVoMobile.paused = paused;
}

/** Hiding the page and pausing the app may both come: the first counts. */
export function sendToBackground(page: BattlePage): void {
  if (!page.battleQuiet) {
    page.backgroundBattle = true;
    page.backgroundPaused = page.paused;
  }
  quietBattle(page);
}

function freeMemory(page: BattlePage): void {
  page.M.cleanup(simulatedBattle(page), true);
  clearSprites();
  page.scene?.renderer?.renderLists.dispose();
}

/** The player is back: his battle goes on, or he finds it among the hosted ones. */
export function resumeBackgroundBattle(page: BattlePage): void {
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
  if (!isServerBattle(state) && state.phase === 'targeting') continueBattle(page);
  else deploymentDialog(page);
}

function continueBattle(page: BattlePage, paused = false): void {
  activateBattle(page);
  pause(page, paused);
  askForGoals(page);
}

/** Whoever touches the page during a battle has the camera. */
function onTouch(page: BattlePage, event: Event): void {
  if (page.state.phase !== 'running' || !event.isTrusted) return;
  page.openingHadInput = true;
  page.openingAutoAt = null;
  const following = page.cameraDirector.shot || element('eventFollow', HTMLInputElement).checked;
  if (following && !page.manualEventFollow && !page.openingCamera) cameraInput(page);
  page.lastCameraInput = performance.now();
}
