import { openDialogs } from '../../page/dialogs';
import type { DeviceProfile } from '../../page/handles/deviceProfile';
import { iconButton } from '../../page/iconButton';
import { iconify } from '../../page/icons';
import { element, findElement } from '../../page/pageElements';
import { fillDial, setShown, wireDial } from './actionDial';
import type { PhoneBattle } from './phoneBattle';
import { type RotationZones, rotationZones } from './rotationZones';
import { type ScreenLayout, screenLayout } from './screenLayout';
import { type SlidePanels, slidePanels } from './slidePanels';
import { guardControls } from './touchGuard';

const COUNTS = [1, 2, 3, 4, 5];
/** What brings a battle to a point of the map: a badge, or a shot. */
const AIMING = '[data-formation], [data-rocket], [data-action="fire"]';

/** Puts the controls for fingers around the map, once the rest of the page stands. A desktop has none of them. */
export function mountPhoneShell(phone: DeviceProfile, battle: PhoneBattle): void {
  const shell = element('mapShell');
  const panels = slidePanels(phone);
  const launchers = box('mobileLaunchers');
  element('performanceBar').append(launchers);
  const regroup = regroupRow();
  shell.append(regroup);
  document.querySelector('.topbar .tools')?.append(exitButton());

  const dial = box('mobileActions');
  fillDial(dial, battle);
  shell.append(dial);
  const zones = rotationZones(phone, battle);
  // Over the map, but under the regiments on it.
  element('worldBadges').before(zones.region);
  const layout = screenLayout();
  launchers.append(layout.orientationButton, layout.handButton, ...panels.launchers);

  guardControls(phone);
  wireDial(phone, battle, dial, regroup);
  zones.restore();
  wireAiming(phone, zones);
  placeLayoutButtons(layout);
  watchDialogs(layout);
  phone.closeMenus = () => panels.show('');
  phone.back = () => goBack(panels);
  panels.show('');
  iconify(shell);
  iconify(element('topBar'));
}

function box(id: string): HTMLElement {
  const made = document.createElement('div');
  made.id = id;
  return made;
}

/** Presses the buttons of the command panel. */
function regroupRow(): HTMLElement {
  const row = box('mobileFormationCounts');
  const label = document.createElement('span');
  label.textContent = '兵团重组';
  const buttons = COUNTS.map((count) => {
    const button = iconButton({
      title: `合并 / 拆分为${count}个兵团`,
      text: String(count),
      data: { count: String(count) },
      press: () =>
        element('countButtons').querySelector<HTMLButtonElement>(`[data-count="${count}"]`)?.click(),
    });
    button.setAttribute('aria-pressed', 'false');
    return button;
  });
  row.append(label, ...buttons);
  setShown(row, false);
  return row;
}

function exitButton(): HTMLButtonElement {
  const button = iconButton({
    id: 'mobileExit',
    icon: 'log-out',
    title: '退出游戏',
    text: '退出游戏',
    press() {
      if (confirm('退出游戏？尚未结束的对局将关闭。')) globalThis.OrvaneRiVoPlatform?.exitPlatform();
    },
  });
  button.className = 'top-action';
  // Without a host there is nothing to go back to.
  button.hidden = findElement('launchExit')?.hidden !== false;
  return button;
}

/** While a point of the map is being chosen, nothing else is in its way. */
function wireAiming(phone: DeviceProfile, { region, restore, end }: RotationZones): void {
  phone.setAiming = (active) => {
    phone.aiming = active;
    if (active) {
      phone.hideActions?.();
      end();
    }
    setShown(region, !active);
    if (!active) restore();
  };
  document.addEventListener('click', ({ target }) => {
    if (target instanceof Element && target.closest(AIMING)) phone.setAiming?.(true);
  });
}

/** They stand beside the other screen tools. */
function placeLayoutButtons({ handButton, orientationButton }: ScreenLayout): void {
  const fullscreen = findElement('screenFullscreen');
  if (!fullscreen) return;
  for (const button of [handButton, orientationButton]) button.classList.add('glass-control');
  fullscreen.before(handButton, orientationButton);
}

function watchDialogs({ orient }: ScreenLayout): void {
  orient();
  const watch = new MutationObserver((changes) => {
    orient();
    for (const { target } of changes) {
      if (target instanceof HTMLDialogElement && target.open) showBeginning(target);
    }
  });
  watch.observe(document.body, { subtree: true, attributeFilter: ['open'] });
  window.addEventListener('pagehide', () => watch.disconnect(), { once: true });
}

/** The button that takes the focus may stand at the end of a dialog that is longer than a phone. */
function showBeginning(dialog: HTMLElement): void {
  for (const part of [dialog, ...dialog.querySelectorAll('*')]) if (part.scrollTop > 0) part.scrollTop = 0;
}

/** Closes a dialog, or else the open panel; with nothing open it offers the ways out. */
function goBack(panels: SlidePanels): void {
  const [dialog] = openDialogs();
  if (!dialog) panels.show(panels.isOpen() ? '' : 'nav');
  // Some dialogs lead back to another one, or must stay.
  else if (dialog.dispatchEvent(new Event('cancel', { cancelable: true }))) dialog.close();
}
