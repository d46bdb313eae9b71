/*
 * Decides what a pointer that goes down in the map shell begins. A press first settles an open
 * marker gesture, then is ignored or takes the camera, the focus and the pointer capture. The
 * first pointer starts a drag, which may also become a marker gesture or a march; a second one
 * drops those and starts a pinch, and further ones are only recorded. The pointers, the drag and
 * the moved flag are kept on the page, where the move handlers read them.
 */
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { capturePointer } from '../../page/pointerCapture';
import type { BadgeChoice } from '../../page/state/gestureState';
import type { Point } from '../../records/battleTypes';
import { isPointGiven, leaveCommandCleanScreen } from '../cleanScreen/commandCleanScreen';
import { dropMarch } from '../orders/dropChoices';
import { marchEnabled, startMarch } from '../orders/marchStroke';
import { hideMarkerEditor } from '../signals/markerEditor';
import { cameraInput } from '../view/cameraOwnership';
import { localPoint } from '../view/mapPoint';
import { finishMarkerGesture, startMarkerGesture } from './markerGesture';
import { flushPinch, startPinch } from './pinchGesture';
import { waitsForFirstGoals } from './tapRecognition';

const MARKER = '.battle-map-signal, .marker-rotate';
/**
 * A press on these returns before the default is prevented or the pointer captured, so the buttons
 * still get their own click.
 */
const MARKER_CONTROLS = '.battle-map-signal button, .marker-colors';
/** The map has its focus from a pointer. */
const BY_POINTER = 'focused-by-pointer';

/** A pointer goes down somewhere in the map shell. */
export function pressPointer(page: BattlePage, event: PointerEvent): void {
  const target = event.target instanceof Element ? event.target : null;
  const onMap = target?.closest('#map') != null;
  const badge = target?.closest<HTMLElement>('.world-badge') ?? null;
  const marker = target?.closest<HTMLElement>(MARKER) ?? null;
  const point = localPoint(event);

  // Pressing elsewhere keeps what was done to a held marker, unlike a second finger, which undoes
  // it.
  if (!marker) finishMarkerGesture(page, true, point);
  if (target?.closest(MARKER_CONTROLS)) return;
  if (!marker && page.editingMarker) hideMarkerEditor(page);
  // Buttons above 2, such as the back button of a mouse, start nothing.
  if (event.button > 2 || !(badge || marker || onMap)) return;

  takeCamera(page, badge !== null);
  event.preventDefault();
  // Before the new pointer is stored: a pinch step needs exactly two pointers, so with a third one
  // counted the waiting step would be lost.
  flushPinch(page);
  showPressedButton(event.pointerType === 'mouse' ? event.button : null);
  holdPointer(event.pointerId);
  page.pointers.set(event.pointerId, point);
  page.lastCameraInput = performance.now();

  if (page.pointers.size === 1) startDrag(page, event, point, badge, marker);
  else if (page.pointers.size === 2) startSecondPointer(page);
}

/** A key is pressed, or the focus goes: from now on the frame shows again. */
export function forgetPointerFocus(): void {
  element('map', SVGSVGElement).classList.remove(BY_POINTER);
}

/** A mouse button that is held changes the cursor over the map. */
export function showPressedButton(button: number | null): void {
  // The right button, 2, has no name here and leaves an empty value; only null removes the
  // attribute.
  const name = button === null ? undefined : ['left', 'middle'][button];
  if (button === null) delete document.body.dataset.mapButton;
  else document.body.dataset.mapButton = name ?? '';
}

/** A command that has its point leaves the screen to the map, and to the turn of its order, until the next press. */
export function bringControlsBack(page: BattlePage): boolean {
  const { orderPlacement, quickDefense } = page;
  // A quick defense still waiting for its turn keeps the screen cleared, but only until it
  // expires.
  const turns = quickDefense.pending !== null && performance.now() < quickDefense.pending.expires;
  if (!isPointGiven(page) || orderPlacement.draft || turns) return false;
  leaveCommandCleanScreen(page);
  return true;
}

function takeCamera(page: BattlePage, onBadge: boolean): void {
  // While the opening camera runs, a badge always takes it over; the bare map does so only once
  // the first goals are no longer awaited.
  if (page.openingCamera && (onBadge || !waitsForFirstGoals(page)))
    cameraInput(page, onBadge ? 'formation' : 'map');
  // While the player lets the camera follow events, a press must not cancel the director.
  if (page.manualEventFollow) return;
  page.cameraDirector.cancel();
  page.lastEventJump = performance.now();
}

function holdPointer(id: number): void {
  const map = element('map', SVGSVGElement);
  map.focus({ preventScroll: true });
  // It needs no frame for that: the frame tells where the keys go.
  map.classList.add(BY_POINTER);
  capturePointer(map, id);
}

function startDrag(
  page: BattlePage,
  event: PointerEvent,
  point: Point,
  badge: HTMLElement | null,
  marker: HTMLElement | null,
): void {
  const { button, pointerType } = event;
  const restores = bringControlsBack(page);
  page.gestureMoved = false;
  // The start stays fixed for measuring the tap tolerance, while x and y advance with each step of
  // the drag.
  page.drag = { ...point, start: point, button, pointerType, badge: badge && badgeChoice(badge), restores };
  // The order matters, since the last check already takes the marker: it runs only for the main
  // button, off a badge, and when the press didn't just bring the controls back. A march starts
  // only if no marker was taken.
  if (button !== 0 || badge || restores || startMarkerGesture(page, point, marker)) return;
  if (marchEnabled(page)) startMarch(page, point);
}

function startSecondPointer(page: BattlePage): void {
  dropMarch(page);
  finishMarkerGesture(page, false);
  page.camera.zoomGesture = null;
  startPinch(page);
  // Two fingers are no tap, so a drag that goes on afterwards skips the tap tolerance.
  page.gestureMoved = true;
}

function badgeChoice({ dataset }: HTMLElement): BadgeChoice {
  return { formation: dataset.formation, rocket: dataset.rocket };
}
