/*
 * Runs one frame in a fixed order: the battle advances, the camera moves, orders and layout
 * follow, and then come the picture, the save and the readouts. Camera moves only mark
 * page.viewDirty; frame turns that into at most one layout and tells the drawing code through
 * cameraChanged. The picture, the save and the readouts each keep a time of their own on the page,
 * so they can run less often than frame is called.
 */
import { positionQuickDefend } from '../../map/badges/quickButtonPlacement';
import { updateBadges } from '../../map/badges/worldBadges';
import { syncMobileAiming } from '../../map/commands/orderPrompt';
import { drawFog } from '../../map/fog/fogCanvas';
import { renderVisibility } from '../../map/fog/renderVisibility';
import { drawMarch } from '../../map/orders/marchPreview';
import { drawCanvas } from '../../map/overview/overviewCanvas';
import { drawMapSignals } from '../../map/signals/signalPins';
import { syncActiveView } from '../../map/view/activeView';
import { cameraEvents } from '../../map/view/eventCamera';
import { layoutView } from '../../map/view/viewLayout';
import type { Visible } from '../../page/handles/visible';
import { isServerBattle, redrawView } from '../../page/pageActivity';
import { findElement } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { telemetryActive } from '../../page/telemetryActive';
import type { BattleState } from '../../records/battleTypes';
import { updateUI } from '../hud/hudPass';
import { SAVE_INTERVAL, writeSolo } from '../localSave';
import { drawOpeningPreview } from '../openingPreview';
import { isAnimating } from './animation';
import { keepFlat, moveCamera } from './frameCamera';
import { advanceBattle } from './stepBattle';

/** Seconds that one frame may add, so that a battle never hurries after a pause of the page. */
const LONGEST_FRAME = 0.1;
/** Page ms. */
const RENDER_INTERVAL = 15;
/**
 * Slack for a frame that arrives a touch early: with the default interval, 14.5 ms since the last
 * picture are enough.
 */
const EARLY = 0.5;
const UI_INTERVAL = 250;

/** One frame of the page. Answers whether anything still moves; if not, the next frame may take its time. */
export function frame(page: BattlePage, now: number): boolean {
  if (isAsleep(page)) return false;
  // A gap of 400 ms adds 0.1 s, not 0.4. page.previous still moves on to now, so the remainder is
  // dropped instead of being caught up later.
  const dt = Math.min((now - page.previous) / 1000, LONGEST_FRAME);
  page.previous = now;

  tickTapZoom(page, now);
  advanceBattle(page, dt, now);
  moveCamera(page, dt, now);
  keepFlat(page);
  syncActiveView(page);
  // Kept in a constant because the flag is cleared before drawBattle needs to know.
  const cameraChanged = page.viewDirty;
  drawOrders(page, now);
  if (page.viewDirty) {
    // Cleared before the layout, so a request made while layoutView runs survives for the next
    // frame.
    page.viewDirty = false;
    layoutView(page);
  }
  drawOpeningPreview(page);
  drawMapSignals(page, now);
  const renderTick = now - page.lastRender >= renderInterval() - EARLY;
  // A moved camera is drawn at once, without waiting for the render interval.
  if (renderTick || cameraChanged) {
    drawBattle(page, now, cameraChanged);
    renderScene(page);
  }

  if (now >= page.nextSave) saveBattle(page, now);
  updateReadouts(page, now);
  return isAnimating(page, now);
}

/** Nobody sees the page, or its battle is suspended. The frame pump schedules nothing then. */
export function isAsleep(page: BattlePage): boolean {
  // A replay goes on while the battle is quiet, but not on a hidden page or in a paused app.
  return (
    document.hidden ||
    globalThis.OrvaneRiVoMobile?.paused === true ||
    (page.battleQuiet && !page.state.isReplay)
  );
}

function renderInterval(): number {
  return globalThis.OrvaneRiVoMobile?.renderInterval ?? RENDER_INTERVAL;
}

function tickTapZoom(page: BattlePage, now: number): void {
  if (!page.camera.tickTapZoom(now)) return;
  redrawView(page);
}

function drawOrders(page: BattlePage, now: number): void {
  drawMarch(page, now);
  page.orderPlacement.draw(now, Math.round(page.size.w), Math.round(page.size.h));
  // When the element is not found the comparison with false fails, so a missing one counts as
  // hidden.
  const choosing = page.badgeOrderSelected || findElement('quickOfficer')?.hidden === false;
  if (choosing && now >= page.badgeChoicesUntil) positionQuickDefend(page);
  syncMobileAiming(page);
}

function drawBattle(page: BattlePage, now: number, cameraChanged: boolean): void {
  const { state } = page;
  const visible = renderVisibility(page);
  drawSceneUnits(page, visible);
  drawCanvas(page, visible, cameraChanged);
  updateBadges(page, cameraChanged);
  drawFog(page);
  // Facilities wait 100 ms between updates, or 200 ms while a pointer is down, which leaves more
  // of each frame to the gesture.
  if (now - page.lastSceneDetails >= (page.pointers.size > 0 ? 200 : 100)) {
    if (page.camera.is3D) page.scene?.updateFacilities(state, visible);
    page.lastSceneDetails = now;
  }
  // The argument is true when the battle is at rest: paused, or a live battle outside the running
  // phase. A replay counts as resting only when paused.
  page.audio?.update(page.paused || (!state.isReplay && state.phase !== 'running'));
  page.lastRender = now;
  if (telemetryActive()) page.telemetry.rendered();
}

/** Once a battle is decided its units stand still: they are drawn again only when the view moves. */
function drawSceneUnits({ scene, camera, state, paused }: BattlePage, visible: Visible): void {
  if (!scene || !camera.is3D) return;
  scene.updateEffects(state, paused);
  if (!scene.ready || !scene.units) return;
  const { x, y, zoom, yaw, pitch, rect } = camera;
  const viewStamp = [x, y, zoom, yaw, pitch, rect.w, rect.h].join(':');
  // The state is compared by identity, so another battle is drawn even from the same view. The
  // first pass after the result still updates the units, because frozenUnitsState holds a state
  // only once such a pass has been made.
  if (state.result && scene.frozenUnitsState === state && scene.unitsViewStamp === viewStamp) return;
  scene.units.update(state, visible, camera);
  scene.frozenUnitsState = state.result ? state : null;
  scene.unitsViewStamp = viewStamp;
}

function renderScene({ scene, camera, state, telemetry, openingCamera, cameraDirector }: BattlePage): void {
  if (!scene?.ready || !camera.is3D) return;
  if (scene.cinematic) scene.cinematic.automated = Boolean(openingCamera || cameraDirector.shot);
  // Asked once and kept, so that beginGPU and endGPU stay paired even if telemetry is switched
  // meanwhile; the finally block closes the measurement when render throws.
  const measured = telemetryActive();
  if (measured) telemetry.beginGPU(scene.renderer);
  try {
    scene.render(state.elapsed);
  } finally {
    if (measured) telemetry.endGPU();
  }
}

/** A battle of this device is saved; of one computed elsewhere the account remembers how it stood. */
function saveBattle(page: BattlePage, now: number): void {
  const { state } = page;
  // These exits leave nextSave as it is, so a save that is due is tried again with the next frame
  // and happens as soon as the state allows.
  if (page.battleQuiet || state.isReplay || state.result) return;
  if (isServerBattle(state)) {
    if (state.network?.spectator) return;
    page.nextSave = now + SAVE_INTERVAL;
    // Progress is remembered only under a reward token; without one the interval still moves on.
    if (page.rewardToken) page.account.rememberProgress(page.rewardToken, state);
  } else if (!page.saveBusy && isSavable(state)) {
    page.nextSave = now + SAVE_INTERVAL;
    writeSolo(page);
  }
}

function isSavable({ phase }: BattleState): boolean {
  return phase === 'running' || phase === 'targeting';
}

function updateReadouts(page: BattlePage, now: number): void {
  // A result that was not presented yet, like readoutsDue, skips the wait of 250 ms, so the player
  // sees it without delay.
  const newResult = page.state.result !== null && !page.resultPresented;
  if (!newResult && !page.readoutsDue && now - page.lastUI <= UI_INTERVAL) return;
  updateUI(page);
  cameraEvents(page);
  page.lastUI = now;
}
