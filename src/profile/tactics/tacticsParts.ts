import { newElement } from '../../page/newElement';
import type { TacticsScreen } from './tacticsScreen';

/** Takes over what number one has; `copy` answers false when nothing came of it. */
export function copyButton({ accept }: TacticsScreen, text: string, copy: () => boolean): HTMLElement {
  const press = () => {
    if (copy()) accept();
  };
  return newElement('button', { type: 'button', className: 'tactical-copy', onclick: press }, text);
}

/** Takes no room while it is empty. */
export function statusLine(): HTMLElement {
  const line = newElement('p', { className: 'tactical-selection-status' });
  line.setAttribute('role', 'status');
  return line;
}
