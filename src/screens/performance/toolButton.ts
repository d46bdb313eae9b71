import { newElement } from '../../page/newElement';

/** A button that stands over the map. */
export function toolButton(id: string, text: string, title = ''): HTMLButtonElement {
  return newElement('button', { type: 'button', className: 'glass-control', id, title }, text);
}
