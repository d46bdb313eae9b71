/*
 * Ties the visible button to the hidden checkbox that holds the setting, and turns its changes
 * into camera behaviour. Clicks and direct changes of the box both end in onSwitched.
 */
import { jumpEvent } from '../../map/view/eventCamera';
import { followEvents } from '../../map/view/eventFollow';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';

/** A hidden checkbox holds the switch; the button shows it. */
export function wireEventFollow(page: BattlePage): void {
  const box = element('eventFollow', HTMLInputElement);
  const button = element('eventFollowButton');
  box.addEventListener('change', () => onSwitched(page, box.checked));
  button.addEventListener('click', () => {
    box.checked = !box.checked;
    // Setting checked from a script fires no event, so the change is sent by hand; without it
    // onSwitched would not run.
    box.dispatchEvent(new Event('change', { bubbles: true }));
    button.ariaPressed = String(box.checked);
  });
}

function onSwitched(page: BattlePage, on: boolean): void {
  page.lastCameraInput = performance.now();
  followEvents(page, on, true);
  if (!on) {
    page.cameraDirector.cancel();
    return;
  }
  // Makes the time since the last jump infinite, so no waiting period counted from it can hold
  // back the jump that follows.
  page.lastEventJump = Number.NEGATIVE_INFINITY;
  jumpEvent(page);
}
