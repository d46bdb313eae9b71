import type { Point } from '../../records/battleTypes';
import { distance } from '../../rules/distances';

/** ms and pixels between the two clicks of one double click, for a slow hand. */
const PAUSE = 500;
const APART = 24;

/** The last click on something else than the map. */
let before: (Point & { time: number }) | null = null;

/** Lasts as long as the page. */
export function watchClicks(map: Element): void {
  document.addEventListener(
    'click',
    (event) => {
      const { target, clientX: x, clientY: y, timeStamp: time } = event;
      if (!(target instanceof Node && map.contains(target))) before = { x, y, time };
    },
    true,
  );
}

/**
 * Whoever double-clicks a button that gives way to the map means the button both times. The times are those of the hand:
 * a new battle keeps the page busy for a while.
 */
export function isSecondClick({ clientX: x, clientY: y, timeStamp }: MouseEvent): boolean {
  return before !== null && timeStamp - before.time <= PAUSE && distance({ x, y }, before) <= APART;
}
