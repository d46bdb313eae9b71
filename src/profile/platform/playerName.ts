import { findElement } from '../../page/pageElements';

/** Shows the platform's name in the player's field. The event tells those who mirror the field to a host. */
export function applyName(name: string): void {
  const field = findElement('playerName') as HTMLInputElement | null;
  if (!name || !field) return;
  field.value = name;
  field.dispatchEvent(new Event('change', { bubbles: true }));
}
