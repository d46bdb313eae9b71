import { isScreenClean } from '../../page/cleanScreen';
import type { DeviceProfile } from '../../page/handles/deviceProfile';
import { findElement } from '../../page/pageElements';

// The controls of a phone come and go. A tap on the map that brings them up must not press the button that appears
// under the finger: only a click that began on a control counts for it.

/** Without pointer events a press begins with a touch. */
export const PRESS = 'PointerEvent' in globalThis ? 'pointerdown' : 'touchstart';

/** They are there while the dial is. */
const TOOLBARS = ['screenTools', 'mobileLaunchers', 'regimentTactics'];
const TRANSIENT = ['mobileActions', 'mobileFormationCounts', 'battleSignals', ...TOOLBARS];

/** The button on which the press began, if it could be pressed then. */
let pressed: Element | null = null;

export function guardControls(phone: DeviceProfile): void {
  document.addEventListener(PRESS, ({ target }) => rememberPress(phone, target), true);
  document.addEventListener('pointercancel', forgetControlPress, true);
  for (const id of TRANSIENT) {
    const container = findElement(id);
    if (!container) continue;
    for (const type of ['pointerdown', 'touchstart', 'click']) {
      container.addEventListener(type, (event) => rejectHidden(phone, container, event), true);
    }
  }
}

export function forgetControlPress(): void {
  pressed = null;
}

function rememberPress(phone: DeviceProfile, target: EventTarget | null): void {
  const button = target instanceof Element ? target.closest('button') : null;
  const container = button?.closest<HTMLElement>(TRANSIENT.map((id) => `#${id}`).join(', '));
  pressed = button && !button.disabled && container && isAvailable(phone, container) ? button : null;
}

function rejectHidden(phone: DeviceProfile, container: HTMLElement, event: Event): void {
  const available = isAvailable(phone, container);
  if (event.type === 'click' ? mayClick(available, container, event as PointerEvent) : available) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

function mayClick(available: boolean, container: HTMLElement, event: PointerEvent): boolean {
  const began = pressed;
  forgetControlPress();
  const button = event.target instanceof Element ? event.target.closest('button') : null;
  // Keys and other modules press without a finger. The microphone has copies among the rooms, which press it here.
  if (!isPhysical(event)) {
    return available || TOOLBARS.includes(container.id) || button?.id === 'teamVoiceButton';
  }
  return available && button === began;
}

function isPhysical(event: PointerEvent & { sourceCapabilities?: { firesTouchEvents: boolean } }): boolean {
  const { isTrusted, detail, pointerType, sourceCapabilities } = event;
  return isTrusted && (detail > 0 || Boolean(pointerType) || sourceCapabilities?.firesTouchEvents === true);
}

function isAvailable(phone: DeviceProfile, container: HTMLElement): boolean {
  if (container.hidden) return false;
  if (container.id === 'battleSignals' && document.body.classList.contains('marker-placement')) return true;
  if (phone.aiming || isScreenClean()) return false;
  return !TOOLBARS.includes(container.id) || phone.actions?.hidden === false;
}
