import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';

/** Lets the camera fly to events, or not. What the player himself has asked for, a press on the map doesn't end. */
export function followEvents(page: BattlePage, on: boolean, byPlayer = false): void {
  page.autoEventsCancelled = !on;
  page.manualEventFollow = on && byPlayer;
  element('eventFollow', HTMLInputElement).checked = on;
}
