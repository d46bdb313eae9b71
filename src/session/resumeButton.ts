import { findElement } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';

/** The button is there while there is a battle to go on with. */
export function showResume(page: BattlePage): void {
  const button = findElement('resumeSolo');
  if (button) button.hidden = !page.quietState && !page.savedSolo;
}
