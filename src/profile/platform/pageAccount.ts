import { deviceStorage } from '../../page/deviceStorage';
import type { AccountStorage } from '../account/accountTransaction';
import type { TerminalAccount } from '../account/terminalAccount';
import { createLink } from './accountLink';
import { uploadJournal } from './accountUpload';
import { activeAccount } from './journalStore';
import { openAccount, openAccountAnyway } from './openAccount';

const link = createLink({
  storage: deviceStorage,
  deviceRecord,
  ask: (address, request) => fetch(address, request),
  reload: () => location.reload(),
});

/** For the start of the page, which must come about also when the platform account of this device is lost. */
export function startAccount(): TerminalAccount {
  const { account } = openAccountAnyway(link);
  return account;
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

/** A browser may refuse its storage to the page: the account then lasts as long as the page. */
function deviceRecord(): AccountStorage {
  try {
    return localStorage;
  } catch {
    return { getItem: () => null, setItem() {} };
  }
}
