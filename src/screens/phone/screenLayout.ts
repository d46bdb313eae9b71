import { deviceStorage } from '../../page/deviceStorage';
import { openDialogs } from '../../page/dialogs';
import { iconButton, nameButton } from '../../page/iconButton';
import { lockOrientation } from '../../page/lockOrientation';

type Orientation = 'landscape' | 'portrait';

const HAND = 'orv-mobile-hand';
/** Made for a wide screen, whichever way the battle is held. */
const MENUS = ['launchDialog', 'deploymentDialog', 'gameLobbyDialog', 'offlineWorld'];

/** In which hand the player holds the phone, and which way up. */
export interface ScreenLayout {
  readonly handButton: HTMLButtonElement;
  readonly orientationButton: HTMLButtonElement;
  /** Turns the screen as the open dialogs and the player want it. */
  orient(): void;
}

export function screenLayout(): ScreenLayout {
  const { dataset } = document.documentElement;
  const turnsByItself = globalThis.OrvaneAndroid?.setGameOrientation !== undefined;
  let battle: Orientation = 'landscape';
  dataset.mobileHand = deviceStorage.getItem(HAND) || 'right';

  const label = () => {
    const left = dataset.mobileHand === 'left';
    nameButton(handButton, left ? '切换右手布局' : '切换左手布局');
    handButton.setAttribute('aria-pressed', String(left));
    nameButton(orientationButton, battle === 'landscape' ? '切换竖屏' : '切换横屏');
  };
  const orient = () => {
    const wanted = openDialogs().some(({ id }) => MENUS.includes(id)) ? 'landscape' : battle;
    if (dataset.mobileOrientation === wanted) return;
    dataset.mobileOrientation = wanted;
    turnScreen(wanted, turnsByItself);
    window.dispatchEvent(new Event('resize'));
  };

  const handButton = iconButton({
    id: 'mobileHand',
    title: '',
    text: '左右手',
    press() {
      const hand = dataset.mobileHand === 'left' ? 'right' : 'left';
      dataset.mobileHand = hand;
      try {
        deviceStorage.setItem(HAND, hand);
      } catch {
        // It holds for as long as the page is open.
      }
      label();
      // Whatever has a place on the screen finds it anew.
      window.dispatchEvent(new Event('resize'));
    },
  });
  const orientationButton = iconButton({
    id: 'mobileOrientation',
    title: '',
    text: '横竖屏',
    press() {
      battle = battle === 'landscape' ? 'portrait' : 'landscape';
      label();
      orient();
    },
  });
  label();
  return { handButton, orientationButton, orient };
}

/** The app does it, or the shell around the page, or else the browser. */
function turnScreen(orientation: Orientation, native: boolean): void {
  try {
    const shell = globalThis.OrvScreenHost;
    if (native) globalThis.OrvaneAndroid?.setGameOrientation?.(orientation);
    else if (shell?.setOrientation) shell.setOrientation(orientation);
    else void lockOrientation(orientation);
  } catch {
    // A host that fails leaves the screen as it is held.
  }
}
