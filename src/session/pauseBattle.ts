/*
 * Sets the page's pause flag, silences the audio on pausing, and lets the button and a class of
 * the body show the state.
 */
import { iconify, iconPlace } from '../page/icons';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';

export function pause(page: BattlePage, value: boolean): void {
  page.paused = value;
  if (value) page.audio?.stop();
  showPause(value);
}

function showPause(paused: boolean): void {
  const button = element('pauseButton');
  // Names what the next press does, not the present state.
  const label = paused ? '继续演示' : '暂停演示';
  button.title = label;
  button.ariaLabel = label;
  const caption = document.createElement('span');
  caption.textContent = '单机暂停';
  button.replaceChildren(iconPlace(paused ? 'play' : 'pause'), caption);
  iconify(button);
  document.body.classList.toggle('battle-paused', paused);
}
