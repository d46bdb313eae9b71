import type { SoundHandle } from '../../page/handles/sceneHandles';
import { iconify, iconPlace } from '../../page/icons';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';

/** The volume that a first press on "静音" comes back to when the game was silent from the start. */
const AUDIBLE = 0.3;

/** The panel behind the top bar's sound button. A page without sound has neither. */
export function mountVolumePanel(page: BattlePage): void {
  const opener = element('soundToggle');
  opener.hidden = !page.audio;
  if (!page.audio) return;
  const panel = makePanel(page.audio);
  element('mapShell').append(panel);
  opener.title = '游戏内音量';
  opener.ariaLabel = '游戏内音量';
  opener.removeAttribute('aria-pressed');

  const show = (shown: boolean) => {
    panel.hidden = !shown;
    opener.ariaExpanded = String(shown);
    if (!shown) return;
    // It opens in the same corner.
    element('demoPanel').hidden = true;
    panel.dispatchEvent(new Event('toggle'));
  };
  show(false);
  opener.addEventListener('click', (event) => {
    event.stopPropagation();
    show(panel.hidden !== false);
  });
  for (const type of ['pointerdown', 'touchstart', 'mousedown']) {
    const closeOutside = ({ target }: Event) => {
      const inside = target instanceof Node && (panel.contains(target) || opener.contains(target));
      if (!inside && !panel.hidden) show(false);
    };
    // Before others: menus over the map keep their presses to themselves.
    document.addEventListener(type, closeOutside, { capture: true, passive: true });
  }
}

function makePanel(audio: SoundHandle): HTMLElement {
  let unmutedVolume = audio.masterVolume || AUDIBLE;
  const panel = document.createElement('section');
  panel.id = 'gameVolume';
  panel.ariaLabel = '游戏内音量';
  const value = Object.assign(document.createElement('output'), { id: 'gameVolumeValue' });
  const caption = document.createElement('span');
  caption.append('游戏内音量 ', value);
  const mute = Object.assign(document.createElement('button'), { type: 'button', title: '静音' });
  mute.ariaLabel = '静音';
  mute.ariaPressed = 'false';
  mute.append(iconPlace('volume-x'));
  const slider = Object.assign(document.createElement('input'), {
    id: 'gameVolumeSlider',
    type: 'range',
    min: '0',
    max: '100',
    step: '1',
  });
  slider.ariaLabel = '游戏内音量';
  panel.append(caption, mute, slider);
  iconify(panel);

  const showVolume = () => {
    const percent = Math.round(audio.masterVolume * 100);
    slider.value = String(percent);
    value.textContent = `${percent}%`;
    slider.ariaValueText = `${percent}%`;
  };
  slider.addEventListener('input', () => {
    audio.setMasterVolume(Number(slider.value) / 100);
    showVolume();
  });
  mute.addEventListener('click', () => {
    if (audio.masterVolume > 0) unmutedVolume = audio.masterVolume;
    audio.setMasterVolume(audio.masterVolume > 0 ? 0 : unmutedVolume);
    mute.ariaPressed = String(audio.masterVolume === 0);
    showVolume();
  });
  panel.addEventListener('toggle', showVolume);
  // Nothing that happens here is meant for the map below.
  for (const type of ['pointerdown', 'pointerup', 'click', 'wheel', 'touchstart']) {
    panel.addEventListener(type, (event) => event.stopPropagation());
  }
  showVolume();
  return panel;
}
