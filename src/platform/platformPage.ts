import type { GameBridge } from '../network/gameBridge';
import type { InterestRecord } from './interestRecord';
import type { PlatformModes } from './platformModes';

/** What the integration knows of its page. It lives as long as the page. */
export interface PlatformPage {
  readonly modes: PlatformModes;
  /** The battle page, once it stands. */
  bridge: GameBridge | null;
  /** The wish for battles with others, as it was last stored, and how many players have it. */
  interest: Partial<InterestRecord>;
  /** The service has counted the wish while this page was open. */
  submitted: boolean;
  /** A wish is being stored. */
  busy: boolean;
  /** The build for which another page has just sent the player to this one. */
  readonly switchedTo: string | null;
  /** The page is closing: nothing can be waited for any more. */
  closing: boolean;
}

export function createPlatformPage(modes: PlatformModes): PlatformPage {
  const switchedTo = takeSwitch();
  return { modes, bridge: null, interest: {}, submitted: false, busy: false, switchedTo, closing: false };
}

const SWITCHED = 'orv-switched-build';

/** Tells the next page for which build it is opened; false where nothing can be left for it. */
export function leaveSwitch(build: string): boolean {
  try {
    sessionStorage.setItem(SWITCHED, build);
    return true;
  } catch {
    return false;
  }
}

/** Only for the very next page: later ones may try again. */
function takeSwitch(): string | null {
  try {
    const build = sessionStorage.getItem(SWITCHED);
    sessionStorage.removeItem(SWITCHED);
    return build;
  } catch {
    return null;
  }
}
