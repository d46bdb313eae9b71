import { deviceStorage } from '../../page/deviceStorage';
import type { AccountStorage } from '../account/accountTransaction';
import type { TerminalAccount } from '../account/terminalAccount';
import { openAccountDialog } from './accountDialog';
import { createLink } from './accountLink';
import { uploadJournal } from './accountUpload';
import { followPlatform } from './followPlatform';
import { activeAccount } from './journalStore';
import { openAccount, openAccountAnyway } from './openAccount';

const link = createLink({
  storage: deviceStorage,
  deviceRecord,
  ask: (address, request) => fetch(address, request),
  reload: () => location.reload(),
});

/** The account that the page starts with, which is also there when that of the platform is lost. */
export function startAccount(): TerminalAccount {
  const { account, journalLost } = openAccountAnyway(link);
  link.login = new Promise((done) => {
    document.addEventListener('DOMContentLoaded', () => done(followPlatform(link, journalLost)));
  });
  return account;
}

/** Before that the page may be loaded anew for another account, and whatever was begun on it would be lost. */
export function whenLoggedIn(): Promise<void> {
  return link.login;
}

/** The platform account that this device plays with; empty text for the device's own. */
export function accountId(): string {
  return activeAccount(link.storage);
}

/** The one account of this page, whoever asks. */
export function getAccount(): TerminalAccount {
  return openAccount(link);
}

/** Tells the platform of what it hasn't confirmed yet. */
export function flushAccount(): Promise<void> | undefined {
  return uploadJournal(link);
}

/** Opens the account dialog. */
export function accountPanel(): Promise<void> {
  return openAccountDialog(link);
}

/** A browser may refuse its storage to the page: the account then lasts as long as the page. */
function deviceRecord(): AccountStorage {
  try {
    return localStorage;
  } catch {
    return { getItem: () => null, setItem() {} };
  }
}
