import type { TextStorage } from '../../page/deviceStorage';
import { countOf, fieldsOf, listOf, recordOf } from '../../rules/outsideRecord';
import type { AccountOperation } from '../account/accountTransaction';

/** The page's local storage, or whatever stands in for it. */

/** A platform account on this device: what its service last confirmed, and every change since. */
export interface AccountJournal {
  /** Of the service's record that the data rests on. */
  revision: number;
  /** As it was stored: clean it before reading single fields. */
  data: Readonly<Record<string, unknown>>;
  /** Not confirmed yet, oldest first. */
  ops: AccountOperation[];
  /** One for each of `ops`. */
  settlements: Partial<Receipt>[];
  /** The service found other numbers than this device at least once. */
  adjusted?: boolean;
}

/** What a change did to the account on this device. */
export interface Receipt {
  /** The service counts each once, however often it arrives. */
  id: string;
  gains: { experience: number; merit: number };
  before: number;
  balance: number;
  /** Coins earned by it. */
  reward: number;
  completed: number;
  rank: number;
  medal: number;
  experience: number;
  merit: number;
  at: number;
}

const ACTIVE = 'orv.account.active';
const ACCOUNT_ID = /^[0-9a-f-]{36}$/;

export function isAccountId(value: unknown): value is string {
  return typeof value === 'string' && ACCOUNT_ID.test(value);
}

/** The platform account that this device plays with, or empty text for the device's own record. */
export function activeAccount(storage: TextStorage): string {
  const id = readActive(storage);
  return isAccountId(id) ? id : '';
}

/** The player has gone back from his account to the device's own record. */
export function hasLeftAccount(storage: TextStorage): boolean {
  return readActive(storage) === '';
}

function readActive(storage: TextStorage): string | null {
  try {
    return readText(storage, ACTIVE);
  } catch {
    // A store that can't be read holds no account.
    return null;
  }
}

/** Counts from the next load of the page on. */
export function activateAccount(storage: TextStorage, id: string): void {
  writeText(storage, ACTIVE, id);
}

/** Nothing when this device has no journal of the account, or none that can be read. */
export function readJournal(storage: TextStorage, id: string): AccountJournal | null {
  try {
    const stored = fieldsOf(JSON.parse(readText(storage, journalKey(id)) ?? 'null'));
    const data = recordOf(stored.data);
    if (!data) return null;
    const ops = listOf(stored.ops) as AccountOperation[];
    const settlements = listOf(stored.settlements);
    return {
      revision: countOf(stored.revision),
      data,
      ops,
      settlements: ops.map((_, index) => fieldsOf(settlements[index])),
      adjusted: stored.adjusted === true,
    };
  } catch (error) {
    console.warn('The journal of the platform account can not be read:', error);
    return null;
  }
}

export function writeJournal(storage: TextStorage, id: string, journal: AccountJournal): void {
  const { revision, data, ops, settlements, adjusted } = journal;
  const dirty = ops.length > 0;
  writeText(storage, journalKey(id), JSON.stringify({ revision, data, ops, settlements, dirty, adjusted }));
}

/** The journal as text, to put it back as it was. */
export function journalText(storage: TextStorage, id: string): string | null {
  return readText(storage, journalKey(id));
}

export function putBackJournal(storage: TextStorage, id: string, text: string): void {
  writeText(storage, journalKey(id), text);
}

/** Keeps a copy of a journal that is about to be replaced. */
export function copyJournal(storage: TextStorage, id: string): void {
  const text = journalText(storage, id);
  if (text !== null) writeText(storage, `${journalKey(id)}.previous`, text);
}

/** The player who last logged in here with a name, or empty text. */
export function rememberedPlayer(storage: TextStorage, name: string): string {
  const player = readText(storage, nameKey(name));
  return isAccountId(player) ? player : '';
}

/** Without a player the name is forgotten. */
export function rememberPlayer(storage: TextStorage, name: string, player = ''): void {
  writeText(storage, nameKey(name), player);
  if (player) writeAccountName(storage, player, name);
}

/** What the platform last called an account, or empty text. */
export function readAccountName(storage: TextStorage, id: string): string {
  return (id && readText(storage, accountNameKey(id))) || '';
}

export function writeAccountName(storage: TextStorage, id: string, name: string): void {
  if (readAccountName(storage, id) !== name) writeText(storage, accountNameKey(id), name);
}

/** What the service last allowed an account; the device's own record has an entry as well. */
export function readAccess(storage: TextStorage, id: string): unknown {
  return JSON.parse(readText(storage, accessKey(id)) ?? 'null');
}

export function writeAccess(storage: TextStorage, id: string, access: unknown): void {
  const text = JSON.stringify(access);
  if (readText(storage, accessKey(id)) !== text) writeText(storage, accessKey(id), text);
}

function journalKey(id: string): string {
  return `orv.account.${id}`;
}

function accessKey(id: string): string {
  return `orv.access.${id}`;
}

/** No name has this key itself: an id begins with a longer number than any letter has. */
function accountNameKey(id: string): string {
  return `orv.account.name.${id}`;
}

/** Full-width letters and capitals make no other name. */
function nameKey(name: string): string {
  const letters = [...name.normalize('NFKC').toLowerCase()];
  return `orv.account.name.${letters.map((letter) => letter.codePointAt(0)?.toString(16)).join('-')}`;
}

/** An app keeps these texts itself, so that they outlive the browser's; it takes over what the browser has. */
function readText(storage: TextStorage, key: string): string | null {
  const host = globalThis.OrvaneAndroid;
  if (!host?.accountRecord) return storage.getItem(key);
  const kept = host.accountRecord(key, null);
  if (typeof kept === 'string') return kept;
  const text = storage.getItem(key);
  if (text !== null) host.accountRecord(key, text);
  return text;
}

function writeText(storage: TextStorage, key: string, text: string): void {
  const host = globalThis.OrvaneAndroid;
  try {
    if (!host?.accountRecord) storage.setItem(key, text);
    else if (host.accountRecord(key, text) == null) throw new Error(`The host did not keep "${key}"`);
  } catch (cause) {
    throw new Error('本机账号存储空间不足', { cause });
  }
}
