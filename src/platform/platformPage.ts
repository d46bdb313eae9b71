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
  /** The page is closing: nothing can be waited for any more. */
  closing: boolean;
}

export function createPlatformPage(modes: PlatformModes): PlatformPage {
  return { modes, bridge: null, interest: {}, submitted: false, busy: false, closing: false };
}
