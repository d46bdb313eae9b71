import type { TextStorage } from '../../page/deviceStorage';

const ACKNOWLEDGED = 'orv-performance-warning-ack';

/** Lets the button blink while the game stutters. Who has pressed it once knows where to go, and is left alone for good. */
export function stutterWarning(button: HTMLElement, storage: TextStorage): (active: boolean) => void {
  let acknowledged = storage.getItem(ACKNOWLEDGED) === '1';
  button.addEventListener('click', () => {
    acknowledged = true;
    button.classList.remove('performance-warning');
    delete button.dataset.performanceWarning;
    try {
      storage.setItem(ACKNOWLEDGED, '1');
    } catch {
      // Then it may blink again on the next visit.
    }
  });
  return (active) => {
    if (!active || acknowledged) return;
    button.classList.add('performance-warning');
    button.dataset.performanceWarning = 'true';
  };
}
