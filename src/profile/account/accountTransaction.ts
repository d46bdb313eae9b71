import type { AccountRecord } from './accountRecord';

export const KEY = 'orv-tactical-points-v1';

const LONGEST_TEXT = 49_152;

/** A change of the account as a journal keeps it. */
export interface AccountOperation {
  name: string;
  args: unknown[];
}

/** Where the account's text is kept; the page's local storage is one. */
export interface AccountStorage {
  getItem(key: string): string | null | undefined;
  setItem(key: string, text: string, operation?: AccountOperation): void;
  /** Exactly true for a storage that keeps the operations as well. */
  journal?: unknown;
  /** Of a journal: puts it back to what it was before the last write with an operation. */
  withdraw?: () => void;
}

/** Carries a change through to storage, host and page, or leaves the account as it was and answers false. */
export function transact<Answer>(
  account: AccountRecord,
  storage: AccountStorage,
  operation: AccountOperation | undefined,
  change: () => Answer | false,
): Answer | false {
  const before = structuredClone({ ...account });
  let written = false;
  try {
    const answer = change();
    if (answer === false) {
      adoptRecord(account, before);
      return false;
    }
    writeAccount(account, storage, operation);
    written = true;
    pushToHost();
    announce();
    return answer;
  } catch (error) {
    console.warn('The account stays as it was:', error);
    if (written && operation) bestEffort(() => storage.withdraw?.());
    adoptRecord(account, before);
    bestEffort(() => writeAccount(account, storage));
    bestEffort(pushToHost);
    return false;
  }
}

/** The first write of a device's account; it is tried again with the next start when it fails. */
export function greetDevice(account: AccountRecord, storage: AccountStorage): void {
  const { initialGrant, launchReset } = account;
  account.initialGrant = true;
  account.launchReset = true;
  try {
    writeAccount(account, storage);
    pushToHost();
  } catch (error) {
    console.warn('The new account is not stored yet:', error);
    account.initialGrant = initialGrant;
    account.launchReset = launchReset;
    bestEffort(() => writeAccount(account, storage));
  }
}

/** Replaces the record and keeps the object; rules and operations are no enumerable members. */
export function adoptRecord(account: AccountRecord, record: AccountRecord): void {
  Object.assign(account, record);
}

function writeAccount(account: AccountRecord, storage: AccountStorage, operation?: AccountOperation): void {
  const text = JSON.stringify(account);
  if (text.length > LONGEST_TEXT) throw new Error('Terminal preferences too large');
  if (operation) storage.setItem(KEY, text, operation);
  else storage.setItem(KEY, text);
}

interface HostWindow {
  OrvSaveTerminalPreferences?: (synchronous: boolean) => void;
}

/** Throws when the host hasn't stored the account. */
function pushToHost(): void {
  (globalThis as HostWindow).OrvSaveTerminalPreferences?.(true);
}

function announce(): void {
  if (typeof globalThis.dispatchEvent === 'function') {
    globalThis.dispatchEvent(new Event('orv-points-changed'));
  }
}

/** For a way back whose own failure changes nothing: its cause has been reported. */
function bestEffort(step: () => void): void {
  try {
    step();
  } catch {
    // The account in memory is right, and the next change writes all of it.
  }
}
