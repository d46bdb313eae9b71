/*
 * Keeps the data-offline mark on the launch button in step with whether the world answers. Browser
 * events, the launch overlay and the opening of the dialog lead to show, directly or through
 * refresh, which asks the service. A check begun by the player holds back new questions, and its
 * caller reports the result through show.
 */
import { isOpen } from '../page/dialogs';
import { findElement } from '../page/pageElements';
import type { PlatformPage } from './platformPage';
import { worldStatus } from './worldStatus';

/** Tells on the launch dialog whether the world can be reached. */
export interface WorldSign {
  show(available: boolean): void;
  /** The player is finding out himself: nothing else changes the sign meanwhile. */
  beginCheck(): void;
  endCheck(): void;
}

const WORLD_ANSWER_MS = 2000;

export function followWorld(platform: PlatformPage): WorldSign {
  let checking = false;
  /** An answer to an older question counts no more. */
  let epoch = 0;
  const show = (available: boolean) => {
    findElement('launchWorldBattle')?.toggleAttribute('data-offline', !available);
  };
  const refresh = async () => {
    if (checking || platform.modes.offline) return;
    const asked = ++epoch;
    const available = await worldStatus(platform, WORLD_ANSWER_MS).then(
      ({ networkEnabled }) => networkEnabled === true,
      () => false,
    );
    // If question 1 is open when the browser goes offline, epoch becomes 2, and the late answer to
    // 1 is dropped instead of clearing the mark.
    if (epoch === asked) show(available);
  };

  window.addEventListener('orv-launch-network', (event) => {
    if (!checking) show((event as CustomEvent).detail === true);
  });
  window.addEventListener('offline', () => {
    epoch++;
    show(false);
  });
  window.addEventListener('online', refresh);
  const launch = findElement('launchDialog');
  if (launch) {
    // The attribute changes on closing too, so the dialog's state is looked at before asking.
    const observer = new MutationObserver(() => isOpen('launchDialog') && void refresh());
    observer.observe(launch, { attributes: true, attributeFilter: ['open'] });
  }
  const overlay = globalThis.OrvLaunchNetwork;
  show(overlay?.available() === true);
  // The observer reports only later changes; a dialog that is already open needs its own question.
  // Where an overlay exists, its answer above is the first sign.
  if (!overlay && isOpen('launchDialog')) void refresh();

  return {
    show,
    beginCheck() {
      checking = true;
      // Also outdates a question asked before the check began.
      epoch++;
    },
    endCheck() {
      // Asks nothing anew: the sign stays as last shown until the next event.
      checking = false;
    },
  };
}
