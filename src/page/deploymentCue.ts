import { clearOrderNotices } from './notices';
import { element, findElement } from './pageElements';
import type { BattlePage } from './pageState';

export const BATTLE_BEGINS = '开战 Kardel';

/** The banner over the map. Without a duration it stays until the next one or `hideDeploymentCue`. */
export function showDeploymentCue(page: BattlePage, text: string, english: string, duration?: number): void {
  clearTimeout(page.deploymentCueTimer);
  const cue = findElement('deploymentCue') ?? makeCue();
  const [line, small] = cue.children;
  line.textContent = text;
  small.textContent = english;
  const begins = text === BATTLE_BEGINS;
  cue.classList.toggle('battle-start', begins);
  // The notices still count the goals that are missing.
  if (begins) clearOrderNotices();
  cue.classList.add('visible');
  if (duration) page.deploymentCueTimer = setTimeout(() => cue.classList.remove('visible'), duration);
}

/** Asks for the goals that a battle of this device still waits for. */
export function askForGoals(page: BattlePage): void {
  const { phase, network, isReplay, inputMode, count } = page.state;
  if (phase !== 'targeting' || network || isReplay) return;
  const missing = inputMode.kind === 'deployment' ? inputMode.ids.length - inputMode.index : count;
  showDeploymentCue(page, `在屏幕点击${missing}次`, `Click ${missing} times on the map`);
}

export function hideDeploymentCue(page: BattlePage): void {
  clearTimeout(page.deploymentCueTimer);
  findElement('deploymentCue')?.classList.remove('visible');
}

function makeCue(): HTMLElement {
  const cue = document.createElement('div');
  cue.id = 'deploymentCue';
  cue.role = 'status';
  const small = document.createElement('small');
  small.lang = 'en';
  cue.append(document.createElement('strong'), small);
  element('mapShell').append(cue);
  return cue;
}
