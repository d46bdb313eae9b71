import { element, findElement } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import { hostList } from './hosting/hostedBattles';

/** Where a battle goes on, by the button that starts another one in its place. */
const BESIDE_START: Readonly<Record<string, string>> = {
  launchStart: 'launchResume',
  deployButton: 'resumeSolo',
};

export function mountResumeButtons(page: BattlePage): void {
  element('launchSubtitle').after(resumeButton('launchResume'));
  element('deploymentTitle').after(resumeButton('resumeSolo'));
  showResume(page);
}

/**
 * While there is a battle to go on with, that is the thing to do next: the button that would end it for another one
 * steps back, and gives up the focus that it got from its dialog. It gets it back from a button that goes.
 */
export function showResume(page: BattlePage): void {
  const { quietState, savedSolo, saveRefused } = page;
  const refused = saveRefused && !quietState;
  // Where nothing can be saved, or another page has used the save up, a battle may wait in the list alone. The choices
  // before a battle show that list.
  const onlyListed = !savedSolo && hostList(page).length > 0;
  const goesOn = quietState !== null || (savedSolo && !saveRefused) || onlyListed;
  for (const [startId, resumeId] of Object.entries(BESIDE_START)) {
    const [start, resume] = [findElement(startId), findElement(resumeId)];
    if (!start || !resume) continue;
    resume.hidden = !quietState && !savedSolo && !(onlyListed && resumeId === 'launchResume');
    resume.textContent = refused ? '存档无法恢复' : '继续上一局';
    resume.classList.toggle('primary', goesOn);
    start.classList.toggle('primary', !goesOn);
    if (goesOn && document.activeElement === start) resume.focus();
    if (resume.hidden && document.activeElement === resume) start.focus();
  }
}

function resumeButton(id: string): HTMLButtonElement {
  const button = document.createElement('button');
  button.id = id;
  button.type = 'button';
  button.autofocus = true;
  return button;
}
