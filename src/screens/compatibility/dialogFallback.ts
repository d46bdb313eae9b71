/*
 * Gives dialogs `showModal` and `close` by one of three ways. Native methods that bear idle calls
 * stay as they are, native ones that throw on a closed dialog are wrapped, and missing ones are
 * replaced by functions that work with the `open` property, a class and a backdrop element. The
 * opening function keeps its backdrop on the dialog, where the closing one finds it.
 */
import { reflectAttribute } from './reflectAttribute';

interface FallbackDialog extends HTMLElement {
  open: boolean;
  legacyBackdrop?: HTMLElement | null;
}

/** Dialogs open and close alike in every engine, also where there are none yet. */
export function mendDialogs(): void {
  const type = window.HTMLDialogElement ?? HTMLElement;
  const { prototype } = type as { prototype: HTMLDialogElement };
  if ('showModal' in prototype && 'close' in prototype) {
    if (refusesIdleClosing()) ignoreIdleCalls(prototype);
  } else if (!('showModal' in prototype)) {
    if (!('open' in document.createElement('dialog'))) reflectAttribute(prototype, 'open');
    Object.defineProperties(prototype, {
      showModal: { value: openFallback, configurable: true, writable: true },
      close: { value: closeFallback, configurable: true, writable: true },
    });
  }
  // The game's code tells dialogs from other elements by this name.
  window.HTMLDialogElement = type as typeof HTMLDialogElement;
}

/**
 * Tries it on a dialog that was not opened. Another error than this one doesn't count as a
 * refusal.
 */
function refusesIdleClosing(): boolean {
  try {
    document.createElement('dialog').close();
    return false;
  } catch (error) {
    return (error as Error).name === 'InvalidStateError';
  }
}

function ignoreIdleCalls(prototype: HTMLDialogElement): void {
  const { showModal, close } = prototype;
  prototype.showModal = function () {
    if (!this.open) showModal.call(this);
  };
  prototype.close = function (answer) {
    if (this.open) close.call(this, answer);
  };
}

function openFallback(this: FallbackDialog): void {
  // A second opening would insert another backdrop and lose hold of the first.
  if (!isDialog(this) || this.open) return;
  this.open = true;
  this.classList.add('legacy-dialog-open');
  const backdrop = document.createElement('div');
  backdrop.className = 'legacy-dialog-backdrop';
  this.parentNode?.insertBefore(backdrop, this);
  this.legacyBackdrop = backdrop;
  this.setAttribute('aria-modal', 'true');
  // Makes the dialog focusable by script without adding it to the tab order.
  this.tabIndex = -1;
  this.focus();
}

function closeFallback(this: FallbackDialog): void {
  if (!isDialog(this) || !this.open) return;
  this.open = false;
  this.classList.remove('legacy-dialog-open');
  this.legacyBackdrop?.parentNode?.removeChild(this.legacyBackdrop);
  this.legacyBackdrop = null;
  // `Event` is looked up at this moment, so a replacement installed after `mendDialogs` is used
  // too.
  this.dispatchEvent(new Event('close'));
}

/** Without a type for dialogs, every element has got these operations. */
function isDialog({ nodeName }: Element): boolean {
  return nodeName.toLowerCase() === 'dialog';
}
