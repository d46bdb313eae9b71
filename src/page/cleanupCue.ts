/*
 * Shows a short status message in the map's shell. Its element is made at first need and then
 * reused, and showing and hiding share one timer kept on the page.
 */
import { newElement } from './newElement';
import { element, findElement } from './pageElements';
import type { BattlePage } from './pageState';

/** ms */
const CUE_TIME = 1800;

/** Says for a moment that the caches have been emptied. */
export function showCleanupCue(page: BattlePage): void {
  // Otherwise the timer of an earlier cue would hide this one too soon.
  clearTimeout(page.cleanupCueTimer);
  const cue = findElement('cleanupCue') ?? makeCleanupCue();
  cue.classList.add('visible');
  page.cleanupCueTimer = setTimeout(() => cue.classList.remove('visible'), CUE_TIME);
}

export function hideCleanupCue(page: BattlePage): void {
  clearTimeout(page.cleanupCueTimer);
  findElement('cleanupCue')?.classList.remove('visible');
}

function makeCleanupCue(): HTMLElement {
  const cue = newElement('div', { id: 'cleanupCue', role: 'status' }, newElement('strong', {}, '清理完成'));
  element('mapShell').append(cue);
  return cue;
}
