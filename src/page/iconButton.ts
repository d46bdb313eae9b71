import { iconPlace } from './icons';
import { setAttr } from './writeChanges';

interface IconButton {
  id?: string;
  icon?: string;
  title: string;
  text?: string;
  data?: Record<string, string>;
  press?(): void;
}

/** A button for a finger. Its title is read out, and shown to a mouse. */
export function iconButton({ id, icon, title, text, data = {}, press }: IconButton): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  if (id) button.id = id;
  nameButton(button, title);
  Object.assign(button.dataset, data);
  if (icon) button.append(iconPlace(icon));
  if (text) {
    const label = document.createElement('span');
    label.textContent = text;
    button.append(label);
  }
  if (press) button.addEventListener('click', press);
  return button;
}

/** As attributes: an older engine knows no others. */
export function nameButton(button: HTMLElement, title: string): void {
  setAttr(button, 'title', title);
  setAttr(button, 'aria-label', title);
}
