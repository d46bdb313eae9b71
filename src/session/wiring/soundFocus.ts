import { wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';

/** Browsers let a page sound only after a gesture; of a touch only its end counts as one. */
const GESTURES = ['pointerdown', 'pointerup', 'click', 'keydown'];

export function followSoundFocus(page: BattlePage): void {
  for (const type of GESTURES) document.addEventListener(type, () => restoreAudio(page), { passive: true });
  window.addEventListener('focus', () => restoreAudio(page));
  window.addEventListener('blur', () => page.audio?.setFocused(false));
}

function restoreAudio(page: BattlePage): void {
  if (document.hidden || page.battleQuiet) return;
  page.audio?.setFocused(true);
  page.audio?.unlock().catch((error) => console.error('Unable to resume game audio.', error));
  wake(page);
}
