import { isScreenClean } from '../../page/cleanScreen';
import type { DeviceProfile } from '../../page/handles/deviceProfile';
import { iconButton, nameButton } from '../../page/iconButton';
import { iconPlace } from '../../page/icons';
import { element, findElement } from '../../page/pageElements';
import type { PhoneBattle } from './phoneBattle';
import { forgetControlPress, PRESS } from './touchGuard';

/** ms for which the controls stay after the last touch. */
const SHOWN = 5000;

/** Fire actions by the command panel's name for them. */
const FIRE = [
  ['火炮齐射', 'crosshair'],
  ['火箭炮', 'rocket'],
  ['侦察', 'plane'],
] as const;

/** Touching one of these keeps all controls on the screen. */
const KEEPING = [
  'mobileActions',
  'mobileFormationCounts',
  'screenTools',
  'mobileLaunchers',
  'regimentTactics',
];

/** Puts the buttons of the dial into it: some of the page's own, and those that press a button of the command panel. */
export function fillDial(dial: HTMLElement, battle: PhoneBattle): void {
  const map = element('mapModeToggle');
  map.replaceChildren(iconPlace('map'));
  nameButton(map, '切换地图');
  const fire = FIRE.map(([option, icon]) =>
    iconButton({
      icon,
      title: option,
      data: { mobileAction: option },
      press: () => fireButton(option)?.click(),
    }),
  );
  const stop = (type: string, title: string) =>
    iconButton({
      icon: 'ban',
      title,
      data: { stopBombardment: type },
      press: () => battle.stopBombardment(type),
    });
  dial.append(
    map,
    ...existing('teamVoiceButton'),
    ...existing('soundToggle'),
    ...fire,
    stop('artillery', '火炮停止轰炸'),
    stop('rocket', '火箭炮停止轰炸'),
    element('officerDistribution'),
    element('officerRecall'),
  );
}

/** Shows and hides the dial, and with it whatever else a phone shows for a while only. */
export function wireDial(
  phone: DeviceProfile,
  battle: PhoneBattle,
  dial: HTMLElement,
  regroup: HTMLElement,
): void {
  let hiding: ReturnType<typeof setTimeout> | undefined;
  let dragged = false;

  const show = (shown: boolean) => {
    clearTimeout(hiding);
    for (const control of [dial, regroup, ...existing('battleSignals')]) setShown(control, shown);
    document.body.classList.toggle('mobile-actions-hidden', !shown);
    findElement('mobileRotation')?.classList.toggle('rotation-idle', !shown);
  };
  const hide = () => {
    forgetControlPress();
    show(false);
  };
  const hideLater = () => {
    clearTimeout(hiding);
    if (!dragged) hiding = setTimeout(hide, SHOWN);
  };

  phone.actions = dial;
  phone.hideActions = hide;
  phone.showActions = () => {
    if (isScreenClean() || phone.aiming || battle.getPhase() === 'deployment') return;
    for (const [option] of FIRE) {
      const button = dial.querySelector<HTMLButtonElement>(`[data-mobile-action="${option}"]`);
      if (button) button.disabled = fireButton(option)?.disabled ?? true;
    }
    show(true);
    hideLater();
  };
  phone.toggleActions = () => {
    const wasShown = !dial.hidden;
    if (wasShown) hide();
    else phone.showActions?.();
    return wasShown;
  };
  phone.setActionDrag = (active) => {
    dragged = active;
    if (!dial.hidden) hideLater();
  };

  const keep = () => {
    if (!dial.hidden) hideLater();
  };
  for (const control of KEEPING.flatMap(existing)) control.addEventListener(PRESS, keep, true);
  // The map below takes every other press.
  dial.addEventListener('click', (event) => event.stopPropagation());
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) hide();
  });
}

/** Out of sight, a control takes neither room nor input. */
export function setShown(control: HTMLElement, shown: boolean): void {
  control.hidden = !shown;
  control.toggleAttribute('inert', !shown);
}

/** The command panel makes its buttons anew again and again. */
function fireButton(option: string): HTMLButtonElement | null {
  return element('commandPanel').querySelector(`[data-action="fire"][data-option="${option}"]`);
}

function existing(id: string): HTMLElement[] {
  const found = findElement(id);
  return found ? [found] : [];
}
