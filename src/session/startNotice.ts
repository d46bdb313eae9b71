import { isOpen } from '../page/dialogs';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';

const SHOWN_MS = 4500;

/** The short word of the dialog that starts a battle; an empty one takes it away. */
export function startNotice(page: BattlePage, message: string, origin = startDialog()): void {
  clearTimeout(page.startNoticeTimer);
  for (const id of ['departureNotice', 'launchSubtitle']) {
    const place = element(id);
    const shown = message !== '' && origin?.contains(place) === true;
    place.hidden = !shown;
    place.textContent = shown ? message : '';
  }
  if (message) page.startNoticeTimer = setTimeout(() => startNotice(page, ''), SHOWN_MS);
}

/** From which a battle is being started: the launch dialog lies before the other. */
export function startDialog(): HTMLElement | null {
  const id = ['launchDialog', 'deploymentDialog'].find(isOpen);
  return id ? element(id) : null;
}
