import { type AccountRecord, cleanAccount } from './accountRecord';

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

/** The text that each account last found in its storage, or put there. */
const lastSeen = new WeakMap<AccountRecord, string | null>();

/** A fresh account when none is stored, or none that can be read; `stored` is the record that was found. */
export function loadAccount(storage: AccountStorage): { account: AccountRecord; stored: unknown } {
  const text = storedText(storage);
  const stored = parseAccount(text);
  const account = cleanAccount(stored);
  lastSeen.set(account, text);
  return { account, stored };
}

/** Carries a change through to storage, host and page, or leaves the account as it was and answers false. */
export function transact<Answer>(
  account: AccountRecord,
  storage: AccountStorage,
  operation: AccountOperation | undefined,
  change: () => Answer | false,
): Answer | false {
  catchUp(account, storage);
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

/**
 * Takes over what another page of this device has stored meanwhile. Every page writes the account whole: it would
 * undo the other one's coins and battles.
 */
export function catchUp(account: AccountRecord, storage: AccountStorage): void {
  const text = storedText(storage);
  if (text === lastSeen.get(account)) return;
  lastSeen.set(account, text);
  const stored = parseAccount(text);
  if (stored !== null) adoptRecord(account, cleanAccount(stored));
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
  lastSeen.set(account, storedText(storage));
}

function storedText(storage: AccountStorage): string | null {
  try {
    return storage.getItem(KEY) ?? null;
  } catch (error) {
    console.warn('The stored account can not be read:', error);
    return null;
  }
}

function parseAccount(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null');
  } catch (error) {
    console.warn('The stored account can not be read:', error);
    return null;
  }
}

/** Throws when the host hasn't stored the account. */
function pushToHost(): void {
  globalThis.OrvSaveTerminalPreferences?.(true);
}

export function announce(): void {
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
