/*
 * Moves or turns one of the player's own markers with a held pointer. A press that takes a marker
 * stores the gesture on the page, along with the marker as it was. Each move works out the
 * geometry from that stored marker, and the end either keeps the result or puts the old marker
 * back. Ending is harmless when no gesture runs, so other gestures call it freely with commit set
 * to false to drop whatever is held.
 */
import { wake } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { MarkerGesture } from '../../page/state/gestureState';
import type { MarkerEntry } from '../../page/state/signalState';
import type { Point } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { distance } from '../../rules/distances';
import { transform } from '../../rules/markers/dragMarker';
import { definitions, type MapMarker } from '../../rules/markers/mapMarkers';
import { validate } from '../../rules/markers/validateMarker';
import { syncOfficerSignals } from '../orders/personalLoadout';
import { letGoOfMarker } from '../signals/heldMarker';
import { updateSignalGeometry } from '../signals/mapSignals';
import {
  canEditMapSignals,
  editMapSignal,
  hideMarkerEditor,
  ownMarkerAt,
  positionMarkerEditor,
} from '../signals/markerEditor';
import { isOwnMarker } from '../signals/ownMarkers';

/** World units from a marker's end within which a press turns the marker instead of moving it. */
const TURN_REACH = 260;
/** Pixels. */
const MOVED = 3;

/** True when the press took one of the player's own markers. */
export function startMarkerGesture(page: BattlePage, pressed: Point, pin: HTMLElement | null): boolean {
  if (!canEditMapSignals(page)) return false;
  const start = page.camera.world(pressed.x, pressed.y);
  // A pressed pin decides the marker; only without one, or when no entry holds it, is the place on
  // the ground searched. Where the camera finds no ground under the press, nothing is taken.
  const entry = start && (entryOf(page, pin) ?? ownMarkerAt(page, start));
  if (!start || !entry || !isOwnMarker(page, entry) || !definitions[entry.kind].persistent) return false;
  const before = validMarker(entry);
  if (!before) return false;
  // The rotate handle turns, and so does a press near the end: with the end at (1000, 500), a
  // press at (1200, 600) is about 224 units away and turns, one at (1200, 700) is about 283 away
  // and moves.
  const mode = pin?.closest('.marker-rotate') || isAtEnd(entry, start) ? 'rotate' : 'move';
  page.markerGesture = { entry, before, start, pressed, moved: false, mode };
  openEditor(page, entry, pressed);
  document.body.classList.add('marker-editing');
  globalThis.OrvaneRiVoMobile?.setAiming?.(true);
  // Aiming has just hidden the bar, and without the bar no marker may be edited.
  const bar = element('battleSignals');
  bar.hidden = false;
  bar.inert = false;
  return true;
}

export function dragMarker(page: BattlePage, point: Point): void {
  const gesture = page.markerGesture;
  if (!gesture) return;
  // Editing can become forbidden in the middle of a drag; the marker then goes back to where it
  // was.
  if (!canEditMapSignals(page)) {
    finishMarkerGesture(page, false);
    return;
  }
  const { entry, before, start, pressed, mode } = gesture;
  // Once set, this stays set: a marker dragged away and back to within 3 pixels still follows the
  // pointer.
  if (distance(point, pressed) > MOVED) gesture.moved = true;
  const place = page.camera.world(point.x, point.y);
  if (!gesture.moved || !place) return;
  // Always from the marker and the place at the press, never from the last step, so that rounding
  // and skipped moves can't add up.
  updateSignalGeometry(page, entry, transform(before, mode, start, place, WIDTH, HEIGHT));
}

/** True when a marker was under the finger. */
export function finishMarkerGesture(page: BattlePage, commit: boolean, point?: Point): boolean {
  const keep = commit && canEditMapSignals(page);
  const gesture = letGoOfMarker(page);
  if (!gesture) return false;
  const { entry } = gesture;
  // The entry may have been removed or replaced under its key during the gesture. Then neither
  // geometry nor editor is touched, but the gesture still counts as ended.
  if (page.mapSignals.get(entry.key) === entry) {
    settleMarker(page, gesture, keep);
    if (keep) editMapSignal(page, entry, point ?? gesture.pressed);
    else hideMarkerEditor(page);
  }
  wake(page);
  return true;
}

/** In a shared battle a marker moves for everybody when the server says so, and until then for nobody. */
function settleMarker(page: BattlePage, { entry, before, moved }: MarkerGesture, keep: boolean): void {
  // Has to be read before the next step, because the drag wrote its result into the entry and
  // putting the old geometry back overwrites it. A press without movement gives null and changes
  // nothing.
  const after = keep && moved ? validMarker(entry) : null;
  const shared = Boolean(page.state.network);
  if (!after || shared) updateSignalGeometry(page, entry, before);
  if (!after) return;
  if (!shared) syncOfficerSignals(page);
  else if (page.lobbyUI?.send({ type: 'battle.ping-map', ...after, transform: true })) {
    // Remembered only when the message went out; otherwise the marker just stays at its old place.
    page.sentMarkers.set(after.markerId, after);
  }
}

function openEditor(page: BattlePage, entry: MarkerEntry, point: Point): void {
  editMapSignal(page, entry, point);
  // A fade still pending from an earlier edit would otherwise run during this gesture.
  clearTimeout(page.markerEditFadeTimer);
  const palette = document.querySelector<HTMLElement>('.marker-colors');
  if (palette) palette.hidden = true;
  positionMarkerEditor(entry, point);
}

function entryOf(page: BattlePage, pin: HTMLElement | null): MarkerEntry | null {
  if (!pin) return null;
  for (const entry of page.mapSignals.values()) if (entry.element.contains(pin)) return entry;
  return null;
}

function isAtEnd({ kind, endX, endY }: MarkerEntry, point: Point): boolean {
  // A kind without a minimum, or a marker without an end point, can be turned by its handle alone.
  if (definitions[kind].minimum === undefined || endX === undefined || endY === undefined) return false;
  return Math.hypot(point.x - endX, point.y - endY) < TURN_REACH;
}

/** Null for something from elsewhere that is no marker. */
function validMarker(entry: MarkerEntry): MapMarker | null {
  const { markerId, kind, color, x, y, endX, endY } = entry;
  // Only a target carries an angle, 0 if it has none yet; for other kinds it stays undefined.
  const angle = kind === 'target' ? (entry.angle ?? 0) : undefined;
  try {
    return validate({ markerId, kind, color, x, y, endX, endY, angle }, WIDTH, HEIGHT);
  } catch {
    return null;
  }
}
