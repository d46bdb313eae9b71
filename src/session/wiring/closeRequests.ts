import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { returnToLaunch } from '../battleDialogs';

const stay = () => {};

/**
 * What Escape, or a phone's way back, does with the dialogs that it must not simply close. Without launch or
 * result dialog the player would sit before a suspended battle that nothing wakes.
 */
const ANSWERS: Readonly<Record<string, (page: BattlePage) => void>> = {
  launchDialog: stay,
  resultDialog: stay,
  deploymentDialog: returnToLaunch,
};

export function answerCloseRequests(page: BattlePage): void {
  for (const [id, answer] of Object.entries(ANSWERS)) {
    const dialog = element(id);
    // Browsers let a page refuse only the first request: a second key press would close the dialog unasked.
    dialog.addEventListener('keydown', (event) => {
      if (event.key !== 'Escape') return;
      event.preventDefault();
      answer(page);
    });
    dialog.addEventListener('cancel', (event) => {
      // A file chooser inside the dialog sends the same event when it is left.
      if (event.target !== dialog) return;
      event.preventDefault();
      answer(page);
    });
  }
}
