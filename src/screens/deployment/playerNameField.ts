import { NAME_LENGTH } from '../../battle/match/matchResult';
import type { TextStorage } from '../../page/deviceStorage';
import { readStored, writeStored } from './deploymentPreferences';

export const DEFAULT_NAME = 'Orvane厉害哦';
const NAME_KEY = 'orvane-player-name-v1';

/** The first characters of a text; one outside the basic plane counts once. */
export function limit(text: string, count: number): string {
  return [...text].slice(0, count).join('');
}

/** Restores the remembered name and keeps it short, stored and the same in every field that shows it. */
export function wireNameField(field: HTMLInputElement, storage: TextStorage, changed: () => void): void {
  const saved = readStored(storage, NAME_KEY);
  if (saved) field.value = limit(saved, NAME_LENGTH);
  const accept = () => {
    const name = limit(field.value, NAME_LENGTH);
    if (field.value !== name) field.value = name;
    for (const other of document.querySelectorAll<HTMLInputElement>('input[data-own-player-name]')) {
      if (other !== document.activeElement) other.value = name;
    }
    writeStored(storage, NAME_KEY, name);
    changed();
  };
  // Characters that are still being composed are longer than what comes of them, and cutting would break them off.
  field.addEventListener('input', (event) => {
    if (!(event instanceof InputEvent && event.isComposing)) accept();
  });
  field.addEventListener('compositionend', accept);
}
