/*
 * Opens, closes and queries the page's dialogs; the open state of the elements themselves is the
 * only record.
 */
import { element } from './pageElements';

export function isOpen(dialog: string): boolean {
  const found = document.getElementById(dialog);
  return found instanceof HTMLDialogElement && found.open;
}

/** Modal, unless it is open already. */
export function showDialog(id: string): void {
  const dialog = element(id, HTMLDialogElement);
  if (!dialog.open) dialog.showModal();
}

/** Closes those that this page has. */
export function closeDialogs(...ids: string[]): void {
  // An id whose dialog is closed or absent matches nothing, so callers need not check first.
  for (const dialog of openDialogs()) if (ids.includes(dialog.id)) dialog.close();
}

export function openDialogs(): HTMLDialogElement[] {
  return [...document.querySelectorAll<HTMLDialogElement>('dialog[open]')];
}
