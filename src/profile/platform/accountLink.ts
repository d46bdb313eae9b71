import type { TextStorage } from '../../page/deviceStorage';
import type { AccountStorage } from '../account/accountTransaction';
import type { TerminalAccount } from '../account/terminalAccount';
import type { PlatformPolicy } from './platformPolicy';

/** What ties one page to the platform. Tests open several pages beside each other. */
export interface AccountLink {
  readonly storage: TextStorage;
  /** Where the device keeps the account that belongs to no platform. */
  deviceRecord(): AccountStorage;
  ask(address: string, request?: RequestInit): Promise<Response>;
  reload(): void;
  /** The account that this page plays with, also after another page has chosen a different one. */
  account: TerminalAccount | null;
  /** Its id on the platform; empty for the device's own. */
  accountId: string;
  policy: PlatformPolicy;
  sessionReady: boolean;
  /** The session that is being opened. */
  session: Promise<void> | null;
  /** Done when the page knows whom it plays with; never on a page that is loaded anew for somebody else. */
  login: Promise<void>;
  /** The page is about to be loaded anew. */
  leaves: boolean;
  /** The upload on its way. */
  upload: Promise<void> | null;
  /** Why the last upload failed, for the player; empty after one that succeeded. */
  uploadError: string;
}

export function createLink(
  surroundings: Pick<AccountLink, 'storage' | 'deviceRecord' | 'ask' | 'reload'>,
): AccountLink {
  return {
    ...surroundings,
    account: null,
    accountId: '',
    policy: {},
    sessionReady: false,
    session: null,
    login: Promise.resolve(),
    leaves: false,
    upload: null,
    uploadError: '',
  };
}

/** The player has chosen to play without the platform, or there can be none. */
export function isOffline(): boolean {
  return globalThis.OrvaneRiVoPlatform?.offline === true || !isServed();
}

/** A page that was opened from a folder can ask nobody. */
export function isServed(): boolean {
  return globalThis.location?.protocol !== 'file:';
}
