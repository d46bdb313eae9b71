import { clearBattleNotices } from '../../page/notices';
import { redrawView } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { leaveCommandCleanScreen } from '../cleanScreen/commandCleanScreen';
import { cancelQuickDefense, clearOfficerEra, dropMarch } from '../orders/dropChoices';
import { clearFireMarks } from '../orders/rocketAreaMarks';
import { hideMarkerEditor } from '../signals/markerEditor';
import { followEvents } from './eventFollow';
import { everythingChanged } from './pictureChanges';

/** Forgets what belongs to the view of another battle. `page.state` is the new one already. */
export function resetBattleView(page: BattlePage): void {
  dropInput(page);
  dropMarks(page);
  forgetEffects(page);
  resetCamera(page);
  forgetDrawings(page);
  redrawView(page);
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

/** The first 3D view of the battle is no longer wanted. */
export function dropOpeningPreparation(page: BattlePage): void {
  if (page.openingPreparationFrame === null) return;
  cancelAnimationFrame(page.openingPreparationFrame);
  page.openingPreparationFrame = null;
}

function dropInput(page: BattlePage): void {
  leaveCommandCleanScreen(page);
  hideMarkerEditor(page);
  dropMarch(page);
  page.trail = null;
  clearOfficerEra(page);
  cancelQuickDefense(page);
  page.orderPlacement.cancel();
  page.badgeOrderSelected = false;
}

function dropMarks(page: BattlePage): void {
  clearBattleNotices();
  clearFireMarks(page);
  for (const dot of page.reconClickDots) dot.element.remove();
  page.reconClickDots = [];
  for (const row of document.querySelectorAll('.capture-countdown')) row.classList.remove('minimized');
}

/** The next battle begins with a flight of its own, and nobody has refused to follow its events. */
function resetCamera(page: BattlePage): void {
  page.camera.reset();
  page.mapReturn = null;
  page.cameraReturn = null;
  page.latestEvent = null;
  for (const id of ['eventJump', 'cameraBack']) element(id, HTMLButtonElement).disabled = true;
  dropOpeningPreparation(page);
  page.openingCamera = null;
  page.openingAutoAt = null;
  page.openingHadInput = false;
  page.battleViewStarted = false;
  followEvents(page, false);
  page.autoEventsCancelled = false;
}

/** Nothing that was drawn of another battle still holds. */
function forgetDrawings(page: BattlePage): void {
  everythingChanged(page);
  page.scene?.cinematic?.reset();
  page.scene?.units?.reset();
}
