import { redrawView, wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import type { MarkerEntry, MarkerRecord } from '../../page/state/signalState';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { definitions, type MapMarker } from '../../rules/markers/mapMarkers';
import { type MarkerGeometry, shape } from '../../rules/markers/markerShapes';
import { leaveCommandCleanScreen } from '../cleanScreen/commandCleanScreen';
import { clearFrontInteraction } from '../cleanScreen/raisedControls';
import { updateInput } from '../commands/orderPrompt';
import { syncOfficerSignals } from '../orders/personalLoadout';
import { checkMarkerRecord } from './checkMarkerRecord';
import { letGoOfMarker } from './heldMarker';
import { hideMarkerEditor } from './markerEditor';
import { markerPin } from './markerPin';
import { endMarkerPlacement } from './markerPlacement';
import { isOwnMarker, markerTeam } from './ownMarkers';
import { releaseMesh } from './signalMeshes';

/** ms after which the officers forget a signal. Its pin is gone a moment before. */
const SIGNAL_FORGOTTEN = 2050;

/**
 * Shows a marker, replaces the one with its key, or takes it away. `known`: the battle has told of it anew, and with it
 * its officers know it already.
 */
export function mapSignal(page: BattlePage, data: MarkerRecord, known = false): void {
  const key = data.markerId || `${data.player ?? data.from}:${data.kind}`;
  if (data.remove) {
    forgetMarker(page, key);
    return;
  }
  const marker = checkMarkerRecord(data, WIDTH, HEIGHT);
  if (!marker) return;
  removeMapSignal(page, key);

  const { player, team, from } = data;
  const entry: MarkerEntry = {
    ...marker,
    player,
    team,
    from,
    key,
    markerId: key,
    at: performance.now(),
    element: markerPin(page, key, marker, from, () => removeForAll(page, key)),
    geometry: null,
  };
  entry.geometry = outline(page, entry);
  page.mapSignals.set(key, entry);
  noticeEcho(page, entry);
  if (!definitions[entry.kind].persistent) {
    page.audio?.markerCue(entry.kind);
    setTimeout(() => endSignal(page, entry), SIGNAL_FORGOTTEN);
  }
  redrawMarkers(page);
  if (!known && isOwnMarker(page, entry)) syncOfficerSignals(page);
  wake(page);
}

/** Takes a marker away at once, and from the player's officers too. */
function forgetMarker(page: BattlePage, key: string): void {
  const entry = page.mapSignals.get(key);
  page.sentMarkers.delete(key);
  removeMapSignal(page, key);
  if (entry && isOwnMarker(page, entry)) syncOfficerSignals(page);
  wake(page);
}

function removeForAll(page: BattlePage, key: string): void {
  forgetMarker(page, key);
  if (page.state.network) page.lobbyUI?.clearSignal(key);
}

/** True when there was one. */
export function removeMapSignal(page: BattlePage, key: string): boolean {
  const entry = page.mapSignals.get(key);
  if (!entry) return false;
  if (page.editingMarker === key) hideMarkerEditor(page);
  clearTimeout(entry.dismissTimer);
  page.mapSignals.delete(key);
  if (page.markerGesture?.entry === entry) letGoOfMarker(page);
  releaseMesh(entry);
  entry.element.remove();
  redrawMarkers(page);
  return true;
}

export function clearMapSignals(page: BattlePage): void {
  clearFrontInteraction(page);
  letGoOfMarker(page);
  for (const key of page.mapSignals.keys()) removeMapSignal(page, key);
  const placing = page.networkSignal !== null;
  page.networkSignal = null;
  page.markerDraft = null;
  hideMarkerEditor(page);
  endMarkerPlacement();
  if (placing) updateInput(page);
  // A battle that is over asks for no more points, and the clean screen would hide the dialog with its result.
  if (page.state.phase !== 'running') leaveCommandCleanScreen(page);
}

/** Moves or turns a marker that stays. */
export function updateSignalGeometry(page: BattlePage, entry: MarkerEntry, values: Partial<MapMarker>): void {
  const { x = entry.x, y = entry.y, endX = entry.endX, endY = entry.endY, angle = entry.angle } = values;
  Object.assign(entry, { x, y, endX, endY, angle });
  entry.geometry = outline(page, entry);
  releaseMesh(entry);
  redrawMarkers(page);
  wake(page);
}

function outline(page: BattlePage, entry: MarkerEntry): MarkerGeometry | null {
  const { kind, x, y, endX, endY } = entry;
  const marker = { kind, x, y, endX, endY, angle: entry.angle ?? 0, team: markerTeam(page, entry) };
  return shape(marker, WIDTH, HEIGHT);
}

/** The server shows a marker where it was sent to: from now on the page's own record holds again. */
function noticeEcho({ sentMarkers }: BattlePage, { key, x, y, endX, endY }: MarkerEntry): void {
  const sent = sentMarkers.get(key);
  if (sent && sent.x === x && sent.y === y && sent.endX === endX && sent.endY === endY) {
    sentMarkers.delete(key);
  }
}

/** The frame has mostly removed the pin by now, but the officers still follow the signal. */
function endSignal(page: BattlePage, entry: MarkerEntry): void {
  const shown = page.mapSignals.get(entry.key);
  if (shown && shown !== entry) return;
  removeMapSignal(page, entry.key);
  if (isOwnMarker(page, entry)) syncOfficerSignals(page);
  wake(page);
}

function redrawMarkers(page: BattlePage): void {
  page.mapSignalRevision++;
  redrawView(page);
}
