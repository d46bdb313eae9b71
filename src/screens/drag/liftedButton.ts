import type { Point } from '../../records/battleTypes';
import { type Area, alongAxes, clampPoint, type ScreenAxes } from './screenAxes';

/** A button that the player has taken out of its layout. */
export interface LiftedButton {
  button: HTMLElement;
  /** Keeps its place in the layout. */
  spacer: HTMLElement | null;
  /** Its own styles before that. */
  styles: string | null;
  /** On the screen. */
  size: { width: number; height: number };
  /** Where it stands when `left` and `top` are 0. */
  origin: DOMRect;
  axes: ScreenAxes;
  place: Point;
}

/** Pixels by which it is moved to see which way that goes. */
const PROBE = 100;
const STACKING = '2000';

const FREE_STYLES = {
  position: 'fixed',
  right: 'auto',
  bottom: 'auto',
  margin: '0',
  transform: 'none',
  transition: 'none',
  'box-sizing': 'border-box',
  'min-width': '0',
  'min-height': '0',
  'max-width': 'none',
  'max-height': 'none',
  'z-index': STACKING,
};

/** What the spacer takes over from the button. */
const LAYOUT_STYLES = ['width', 'height', 'margin', 'flex', 'align-self', 'grid-area'];

/** The page puts these beside a badge or a goal, for one order each time. */
const PUT_FOR_ONE_ORDER = '#orderChoice, #quickOfficer, #quickDefend';

const lifted = new Map<HTMLElement, LiftedButton>();

/** Takes a button out of its layout, and leaves it where it is. Null when it could not follow a finger there. */
export function liftButton(button: HTMLElement): LiftedButton | null {
  const known = lifted.get(button);
  if (known) return calibrate(known) ? placeButton(known, known.place) : null;
  const box = button.getBoundingClientRect();
  const styles = button.getAttribute('style');
  const spacer = isPlaced(button) ? null : leaveSpacer(button);
  button.classList.add('free-button');
  for (const [property, value] of Object.entries(FREE_STYLES)) setStyle(button, property, value);
  const axes = { left: { x: 1, y: 0 }, top: { x: 0, y: 1 } };
  const made = { button, spacer, styles, size: box, origin: box, axes, place: box };
  if (!calibrate(made)) {
    putBack(made);
    return null;
  }
  lifted.set(button, made);
  returnForNextOrder(made);
  return placeButton(made, box);
}

/** Moves it to a place of the screen, or as near to it as the screen allows. */
export function placeButton(record: LiftedButton, { x, y }: Point): LiftedButton {
  const { button, origin, axes } = record;
  const place = clampPoint(x, y, origin.width, origin.height, viewport());
  const shift = alongAxes(axes, { x: place.x - origin.left, y: place.y - origin.top });
  if (shift) moveTo(button, shift.left, shift.top);
  record.place = place;
  return record;
}

/** Buttons are made anew again and again; those that are gone need no place any more. */
export function forgetLostButtons(): void {
  for (const record of lifted.values()) if (!record.button.isConnected) drop(record);
}

/** After the window has changed: what can't be seen any longer goes back to its layout. */
export function settleButtons(isAvailable: (button: HTMLElement) => boolean): void {
  forgetLostButtons();
  for (const record of lifted.values()) {
    if (!isAvailable(record.button)) {
      putBack(record);
      drop(record);
    } else if (calibrate(record)) {
      placeButton(record, record.place);
    }
  }
}

export function viewport(): Area {
  return { x: 0, y: 0, width: document.documentElement.clientWidth, height: window.innerHeight };
}

/** Finds out which way `left` and `top` move the button, and gives it its size on the screen. */
function calibrate(record: LiftedButton): boolean {
  const { button, size } = record;
  const at = (left: number, top: number) => {
    moveTo(button, left, top);
    return button.getBoundingClientRect();
  };
  const origin = at(0, 0);
  const axes = { left: perPixel(origin, at(PROBE, 0)), top: perPixel(origin, at(0, PROBE)) };
  if (!alongAxes(axes, { x: 0, y: 0 })) return false;
  const view = viewport();
  const width = Math.min(view.width, size.width) / Math.hypot(axes.left.x, axes.left.y);
  const height = Math.min(view.height, size.height) / Math.hypot(axes.top.x, axes.top.y);
  setStyle(button, 'width', `${width}px`);
  setStyle(button, 'height', `${height}px`);
  record.axes = axes;
  record.origin = at(0, 0);
  return true;
}

function perPixel(origin: DOMRect, moved: DOMRect): Point {
  return { x: (moved.left - origin.left) / PROBE, y: (moved.top - origin.top) / PROBE };
}

function isPlaced(button: HTMLElement): boolean {
  const { position } = getComputedStyle(button);
  return position === 'absolute' || position === 'fixed';
}

function leaveSpacer(button: HTMLElement): HTMLElement {
  const spacer = document.createElement('span');
  spacer.className = 'button-drag-spacer';
  spacer.setAttribute('aria-hidden', 'true');
  const styles = getComputedStyle(button);
  for (const property of LAYOUT_STYLES) {
    spacer.style.setProperty(property, styles.getPropertyValue(property));
  }
  spacer.style.width = `${button.offsetWidth}px`;
  spacer.style.height = `${button.offsetHeight}px`;
  button.before(spacer);
  return spacer;
}

function putBack({ button, spacer, styles }: LiftedButton): void {
  button.classList.remove('free-button');
  if (styles === null) button.removeAttribute('style');
  else button.setAttribute('style', styles);
  spacer?.remove();
}

/** What is hidden after its order stands in its own place when it is shown again. */
function returnForNextOrder(record: LiftedButton): void {
  const home = record.button.closest(PUT_FOR_ONE_ORDER);
  if (!home) return;
  const watcher = new MutationObserver(() => {
    watcher.disconnect();
    if (lifted.get(record.button) !== record) return;
    putBack(record);
    drop(record);
  });
  watcher.observe(home, { attributeFilter: ['hidden'] });
}

function drop({ button, spacer }: LiftedButton): void {
  spacer?.remove();
  lifted.delete(button);
}

function moveTo(button: HTMLElement, left: number, top: number): void {
  setStyle(button, '--button-drag-left', `${left}px`);
  setStyle(button, '--button-drag-top', `${top}px`);
}

function setStyle(button: HTMLElement, property: string, value: string): void {
  button.style.setProperty(property, value, 'important');
}
