import type { BattlePage } from '../../page/pageState';
import { interruptOpening, viewChanged } from '../view/cameraOwnership';
import { rotateView } from '../view/viewControls';

/** Pixels by which the map goes the other way, so that the view goes the way of the key. */
const PAN_KEYS: ReadonlyMap<string, readonly [number, number]> = new Map([
  ['ArrowLeft', [80, 0]],
  ['ArrowRight', [-80, 0]],
  ['ArrowUp', [0, 80]],
  ['ArrowDown', [0, -80]],
]);

/** Degrees. */
const TURN_KEYS: ReadonlyMap<string, number> = new Map([
  ['q', -15],
  ['e', 15],
]);

export function onMapKey(page: BattlePage, event: KeyboardEvent): void {
  const pan = PAN_KEYS.get(event.key);
  const turn = TURN_KEYS.get(event.key.toLowerCase());
  if (pan) {
    event.preventDefault();
    interruptOpening(page);
    if (page.manualEventFollow) return;
    page.camera.pan(...pan);
    viewChanged(page);
  } else if (turn !== undefined) {
    event.preventDefault();
    rotateView(page, turn);
  }
}
