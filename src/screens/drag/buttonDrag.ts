import { findElement } from '../../page/pageElements';
import { capturePointer } from '../../page/pointerCapture';
import type { Point } from '../../records/battleTypes';
import { distance } from '../../rules/distances';
import { type DialGrip, gripDial, isSameLayout, settleDial, slideDial } from './dialGrip';
import { forgetLostButtons, type LiftedButton, liftButton, placeButton, settleButtons } from './liftedButton';
import { longPressFeedback } from './longPressFeedback';

// A long press takes any button out of its layout, and it follows the finger. A press anywhere on a phone's dial moves
// the dial as a whole. All of it is heard at the window first, so no button has to know.

/** ms of a long press. */
export const HOLD = 800;
/** Pixels that a finger may tremble until then. */
export const JITTER = 14;
/** ms after a drag in which the click that ends it may still come. */
const CLICK_COMES = 900;

const BUTTONS = 'button, [role="button"], summary';
/** The page keeps these where they belong: a badge that stays behind would tell where nobody is any more. */
const KEPT_IN_PLACE = [
  '#captureCountdowns',
  '#battleClock',
  '#mobileSupplyClock',
  '#worldBadges',
  '.battle-map-signals',
].join(', ');
const UNUSABLE = '[hidden], [inert], [aria-hidden="true"]';
/** A phone hides these after a while, but not out of the player's hand. */
const HIDING = [
  '#mobileActions',
  '#mobileFormationCounts',
  '#battleSignals',
  '#screenTools',
  '#mobileLaunchers',
  '#regimentTactics',
].join(', ');

interface ButtonPress {
  target: HTMLElement;
  /** What the finger came down on. */
  first: Element;
  /** Null without pointer events. */
  pointer: number | null;
  start: Point;
  drag: Drag | null;
}

interface Drag {
  held: { dial: DialGrip } | { button: LiftedButton; from: Point };
  keepsActions: boolean;
}

let press: ButtonPress | null = null;
let holding: ReturnType<typeof setTimeout> | undefined;
let clickUntil = 0;
let handingOff = false;

/** Lasts as long as the page. */
export function mountButtonDrag(): { resize(): void } {
  const listen = (types: readonly string[], listener: (event: Event) => void) => {
    for (const type of types) window.addEventListener(type, listener, { capture: true, passive: false });
  };
  if ('PointerEvent' in window) {
    listen(['pointerdown'], onPress);
    listen(['pointermove'], onMove);
    listen(['pointerup', 'pointercancel'], onRelease);
    // What scrolls under a finger must not take a lifted button for a swipe.
    listen(['touchmove'], (event) => {
      if (press?.drag && event.cancelable) event.preventDefault();
    });
  } else {
    listen(['touchstart', 'mousedown'], onPress);
    listen(['touchmove', 'mousemove'], onMove);
    listen(['touchend', 'touchcancel', 'mouseup'], onRelease);
  }
  listen(['click'], onClick);
  listen(['contextmenu'], (event) => {
    if (press || performance.now() < clickUntil) swallow(event);
  });
  window.addEventListener('blur', () => endPress());
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) endPress();
  });
  window.addEventListener('resize', resize);
  return { resize };
}

function onPress(event: Event): void {
  if (press) {
    endPress(event);
    return;
  }
  clickUntil = 0;
  if (!isMainPress(event) || !(event.target instanceof Element)) return;
  const target = dragTarget(event.target);
  const start = pointOf(event);
  if (!target || !start || !isAvailable(target)) return;
  forgetLostButtons();
  press = { target, first: event.target, pointer: pointerOf(event), start, drag: null };
  holding = setTimeout(startDrag, HOLD);
}

/** The main button, and one finger. */
function isMainPress(event: Event): boolean {
  if ('touches' in event) return (event as TouchEvent).touches.length === 1;
  return (event as MouseEvent).button === 0 && (event as PointerEvent).isPrimary !== false;
}

function dragTarget(pressed: Element): HTMLElement | null {
  const dial = findElement('mobileActions');
  return dial?.contains(pressed) ? dial : pressed.closest<HTMLElement>(BUTTONS);
}

/** Whether the player can see it, press it, and may move it. */
function isAvailable(target: HTMLElement): boolean {
  if (!target.isConnected || target.closest(KEPT_IN_PLACE) || target.closest(UNUSABLE)) return false;
  const { visibility, pointerEvents } = getComputedStyle(target);
  return target.getClientRects().length > 0 && visibility !== 'hidden' && pointerEvents !== 'none';
}

function startDrag(): void {
  if (!press || !isAvailable(press.target)) {
    endPress();
    return;
  }
  takeOver(press);
  const { target, pointer } = press;
  const held = hold(target);
  if (!held) {
    endPress();
    return;
  }
  const keepsActions = target.closest(HIDING) !== null;
  if (keepsActions) globalThis.OrvaneRiVoMobile?.setActionDrag?.(true);
  press.drag = { held, keepsActions };
  target.classList.add('button-dragging');
  if (pointer !== null) capturePointer(target, pointer);
  longPressFeedback();
}

/** Whatever began a gesture with this press abandons it. */
function takeOver({ first, pointer }: ButtonPress): void {
  handingOff = true;
  const pointerId = pointer ?? undefined;
  const cancel = 'PointerEvent' in window ? PointerEvent : Event;
  first.dispatchEvent(new cancel('pointercancel', { bubbles: true, pointerId } as PointerEventInit));
  handingOff = false;
}

function hold(target: HTMLElement): Drag['held'] | null {
  if (target.id === 'mobileActions') return { dial: gripDial(target) };
  const button = liftButton(target);
  return button && { button, from: button.place };
}

function onMove(event: Event): void {
  if (!press || !isOfPress(event, press)) return;
  const point = pointOf(event);
  if (!point) return;
  const { drag, start, target } = press;
  if (!drag) {
    if (distance(point, start) > JITTER) endPress();
    return;
  }
  if (!isAvailable(target)) {
    endPress(event);
    return;
  }
  const dx = point.x - start.x;
  const dy = point.y - start.y;
  const { held } = drag;
  if ('dial' in held) slideDial(held.dial, dx, dy);
  else placeButton(held.button, { x: held.from.x + dx, y: held.from.y + dy });
  swallow(event);
}

function onRelease(event: Event): void {
  if (press && !handingOff && isOfPress(event, press)) endPress(event);
}

function isOfPress(event: Event, { pointer }: ButtonPress): boolean {
  const id = pointerOf(event);
  return id === null || id === pointer;
}

/** A press that has moved nothing ends without a trace: it stays an ordinary click. */
function endPress(event?: Event): void {
  clearTimeout(holding);
  if (!press) return;
  const { target, pointer, drag } = press;
  press = null;
  if (!drag) return;
  target.classList.remove('button-dragging');
  clickUntil = performance.now() + CLICK_COMES;
  if (drag.keepsActions) globalThis.OrvaneRiVoMobile?.setActionDrag?.(false);
  if (event) swallow(event);
  if (pointer !== null && target.hasPointerCapture(pointer)) target.releasePointerCapture(pointer);
}

function onClick(event: Event): void {
  if (performance.now() >= clickUntil) return;
  clickUntil = 0;
  swallow(event);
}

function swallow(event: Event): void {
  if (event.cancelable) event.preventDefault();
  event.stopImmediatePropagation();
}

function resize(): void {
  const held = press?.drag?.held;
  // A dial that is being moved may itself have changed what is seen, but not the layout.
  if (held && 'dial' in held && isSameLayout(held.dial)) return;
  settleDial();
  endPress();
  settleButtons(isAvailable);
}

function pointerOf(event: Event): number | null {
  return 'pointerId' in event ? (event as PointerEvent).pointerId : null;
}

/** Null when the last finger is up. */
function pointOf(event: Event): Point | null {
  const place = 'touches' in event ? (event as TouchEvent).touches[0] : (event as MouseEvent);
  return place ? { x: place.clientX, y: place.clientY } : null;
}
