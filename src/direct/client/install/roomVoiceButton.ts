/*
 * Paints the team voice button from the provider's present state and may be called again after any
 * change. Without an own room the button is disabled.
 */
import { nameButton } from '../../../page/iconButton';
import { iconify, iconPlace } from '../../../page/icons';
import { findElement } from '../../../page/pageElements';
import { disable, setAttr } from '../../../page/writeChanges';
import type { DirectPlayProvider } from '../provider/directProvider';

/** The microphone beside the battle, on a page without a lobby service that would paint it. */
export function paintRoomVoice(provider: DirectPlayProvider): void {
  const button = findElement('teamVoiceButton');
  if (!(button instanceof HTMLButtonElement)) return;
  const { ownRoom, audio } = provider.getState();
  const isOn = audio?.on === true;
  disable(button, !ownRoom);
  button.onclick = () => provider.toggleVoice();
  setAttr(button, 'data-active', isOn);
  setAttr(button, 'aria-pressed', isOn);
  nameButton(button, isOn ? '关闭房间语音' : '开启房间语音');
  const icon = isOn ? 'mic' : 'mic-off';
  // The dataset remembers which icon is shown, so a repeated 'mic' ends here and the icon isn't
  // built anew.
  if (button.dataset.voiceIcon === icon) return;
  button.dataset.voiceIcon = icon;
  button.replaceChildren(iconPlace(icon));
  iconify(button);
}
