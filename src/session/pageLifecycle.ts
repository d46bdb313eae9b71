import { cleanup } from '../battle/state/battleCleanup';
import { clearSprites } from '../map/sprites/spriteCaches';
import { cameraInput } from '../map/view/cameraOwnership';
import { simulatedBattle, wake } from '../page/pageActivity';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import { restartClock } from './activateBattle';
import { resumeBackgroundBattle, sendToBackground } from './backgroundBattle';
import { lookForSave } from './localSave';
import { onBeforeUnload, onPageHide, onPageShow } from './pageHide';
import { followOtherPages } from './restoreSolo';

const PASSIVE = { capture: true, passive: true };
const WAKING = ['pointerdown', 'pointermove', 'pointerup', 'keydown', 'input', 'change', 'click', 'wheel'];
const TOUCHING = ['pointermove', 'pointerdown', 'wheel', 'keydown'];

/** What puts the page to sleep, wakes it, and tells it that somebody is there. */
export function installLifecycle(page: BattlePage): void {
  document.addEventListener('visibilitychange', () => onVisibility(page));
  window.addEventListener('beforeunload', () => onBeforeUnload(page));
  window.addEventListener('pagehide', () => onPageHide(page));
  window.addEventListener('pageshow', (event) => onPageShow(page, event));
  // One of the player's other pages stores something.
  window.addEventListener('storage', () => followOtherPages(page));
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
  else {
    resumeBackgroundBattle(page);
    // One that was only read from its save when he had gone runs already.
    wake(page);
    void lookForSave(page);
  }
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

function freeMemory(page: BattlePage): void {
  cleanup(simulatedBattle(page), true);
  clearSprites();
  page.scene?.renderer?.renderLists.dispose();
}

/** Whoever touches the page during a battle has the camera. */
function onTouch(page: BattlePage, event: Event): void {
  if (page.state.phase !== 'running' || !event.isTrusted) return;
  page.openingHadInput = true;
  page.openingAutoAt = null;
  // A flight of a paused battle begins when that goes on: the press that lets it go on must not end it.
  const flying = !page.paused && page.cameraDirector.shot;
  const following = flying || element('eventFollow', HTMLInputElement).checked;
  if (following && !page.manualEventFollow && !page.openingCamera) cameraInput(page);
  page.lastCameraInput = performance.now();
}
