import { type Markup, setMarkup } from '../markup';

/** A dialog that lives until it is closed. `closed` lets go of what it has opened. */
export function openDialog(name: string, content: Markup, closed = () => {}): HTMLDialogElement {
  const dialog = document.createElement('dialog');
  dialog.className = `pairing-dialog ${name}`;
  setMarkup(dialog, content);
  dialog.addEventListener('close', () => {
    closed();
    dialog.remove();
  });
  dialog.querySelector('.close')?.addEventListener('click', () => dialog.close());
  document.body.append(dialog);
  dialog.showModal();
  return dialog;
}
