import { findElement } from './pageElements';

// The readouts run many times a second: the browser is asked for nothing when nothing has changed.

export function setText(element: Element, value: unknown): void {
  const text = String(value);
  if (element.textContent !== text) element.textContent = text;
}

/** A readout that only some layouts have. */
export function writeReadout(id: string, text: string): void {
  const readout = findElement(id);
  if (readout) setText(readout, text);
}

export function setAttr(element: Element, name: string, value: unknown): void {
  const text = String(value);
  if (element.getAttribute(name) !== text) element.setAttribute(name, text);
}

export function hide(element: HTMLElement, hidden: boolean): void {
  if (element.hidden !== hidden) element.hidden = hidden;
}

type Control = HTMLButtonElement | HTMLSelectElement | HTMLInputElement;

export function disable(control: Control, disabled: boolean): void {
  if (control.disabled !== disabled) control.disabled = disabled;
}

/** `property` as in a style sheet. */
export function setStyle(element: HTMLElement, property: string, value: string): void {
  if (element.style.getPropertyValue(property) !== value) element.style.setProperty(property, value);
}

/** A style variable that the whole page can use. */
export function setPageVariable(name: string, value: string): void {
  setStyle(document.documentElement, name, value);
}
