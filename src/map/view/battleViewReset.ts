import { clearBattleNotices } from '../../page/notices';
import { resize } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import { forgetVisibility } from '../fog/renderVisibility';
import { dropMarch } from '../orders/marchStroke';
import { clearOfficerEra } from '../orders/officerControls';
import { cancelQuickDefense } from '../orders/quickOrderButtons';
import { followEvents } from './eventFollow';
import { clearCampView } from './viewControls';

/** Forgets what belongs to the view of another battle. `page.state` is the new one already. */
export function resetBattleView(page: BattlePage): void {
  dropInput(page);
  for (const row of document.querySelectorAll('.capture-countdown')) row.classList.remove('minimized');
  globalThis.OrvaneRiVoGuide?.reset();
  page.scene?.cinematic?.reset();
  page.scene?.resetEffects(page.state.eventSequence);
  resetCamera(page);
  forgetDrawings(page);
  dropReconDots(page);
  clearBattleNotices();
  resize(page);
}

/** Nothing that was drawn of another battle still holds. */
export function forgetDrawings(page: BattlePage): void {
  page.badgeKey = '';
  page.overlayStamp = '';
  page.fogStamp = '';
  page.uiFormationKey = '';
  forgetVisibility(page);
}

/** What happened before the present moment is neither heard, seen nor followed any more. */
export function forgetEffects(page: BattlePage): void {
  const { audio, cameraDirector, scene, state } = page;
  audio?.reset();
  if (audio) audio.cursor = state.eventSequence;
  scene?.resetEffects(state.eventSequence);
  page.eventCursor = state.eventSequence;
  cameraDirector.reset();
}

function dropInput(page: BattlePage): void {
  dropMarch(page);
  page.trail = null;
  clearOfficerEra(page);
  cancelQuickDefense(page);
  page.badgeOrderSelected = false;
}

function resetCamera(page: BattlePage): void {
  clearCampView(page);
  page.camera.reset();
  page.zoom = page.camera.zoom;
  forgetOpening(page);
}

/** The next battle that is shown begins with a flight of its own, and nobody has refused to follow its events. */
export function forgetOpening(page: BattlePage): void {
  page.openingCamera = null;
  page.openingAutoAt = null;
  page.openingHadInput = false;
  page.battleViewStarted = false;
  followEvents(page, false);
  page.autoEventsCancelled = false;
}

function dropReconDots(page: BattlePage): void {
  for (const dot of page.reconClickDots) dot.element.remove();
  page.reconClickDots = [];
}
