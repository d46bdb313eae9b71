import { element, findElement } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';

export function mountResumeButton(page: BattlePage): void {
  const button = document.createElement('button');
  button.id = 'resumeSolo';
  button.type = 'button';
  element('deploymentTitle').after(button);
  showResume(page);
}

/** The button is there while there is a battle to go on with. */
export function showResume({ quietState, savedSolo, saveRefused }: BattlePage): void {
  const button = findElement('resumeSolo');
  if (!button) return;
  button.hidden = !quietState && !savedSolo;
  button.textContent = saveRefused && !quietState ? '存档无法恢复' : '继续上一局';
}
