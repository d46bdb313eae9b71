import { recordOf } from '../../rules/outsideRecord';
import { type AccountAnswer, textOf } from './accountAnswer';
import { type AccountLink, isServed } from './accountLink';
import { askPatiently, cloudRequest, ensureSession, ServiceFailure } from './accountService';
import { withLocalMatch } from './accountUpload';
import {
  activateAccount,
  activeAccount,
  copyJournal,
  readJournal,
  rememberedPlayer,
  rememberPlayer,
  writeJournal,
} from './journalStore';

const INTENT_ADDRESS = '/api/offline/account-intent';
/** The start screen waits until it is known whether somebody logs in, but at most five seconds in all. */
const INTENT_ANSWER_MS = 4500;

/** Who wants to play; it passes through memory only, because it may hold a password. */
export type LoginIntent = Readonly<Record<string, unknown>>;

/** Logs in, or registers, as the intent says, and loads the page anew with that account. */
export async function switchLogin(link: AccountLink, intent: LoginIntent): Promise<void> {
  await ensureSession(link);
  const answer = await cloudRequest(link, intent);
  rememberName(link, answer.name, answer.player, textOf(intent.previous));
  selectAccount(link, answer);
}

/**
 * Plays with the answered account from now on, and loads the page anew. A journal that holds changes the platform
 * hasn't heard of stays as it is: they are uploaded after the reload.
 */
export function selectAccount(link: AccountLink, answer: AccountAnswer): void {
  const { storage } = link;
  const { bound, player, revision, data } = answer;
  if (!bound || !data) throw new ServiceFailure('账号同步失败，请重新进入大厅', 'refused');
  const journal = readJournal(storage, player);
  if (!journal?.ops.length) {
    copyJournal(storage, player);
    const fresh = { revision, data: withLocalMatch(data, journal?.data), ops: [], settlements: [] };
    writeJournal(storage, player, fresh);
  }
  playWith(link, player);
}

/** Without an id with the device's own record. */
export function playWith(link: AccountLink, id = ''): void {
  activateAccount(link.storage, id);
  link.leaves = true;
  link.reload();
}

/** So that the launcher offers the name, and its account is found without a connection. */
export function rememberName(link: AccountLink, name: string, player: string, previous = ''): void {
  if (previous) rememberPlayer(link.storage, previous);
  rememberPlayer(link.storage, name, player);
  const host = globalThis.OrvaneAndroid;
  if (host?.replaceName) host.replaceName(name, previous);
  else if (host?.rememberName) host.rememberName(name);
  else void tellLauncher(link, { name, previous });
}

/**
 * Takes the login that the player has chosen in the launcher. Answers why it was not possible, in a text for him;
 * nothing when all is well.
 */
export async function launchAccount(link: AccountLink): Promise<string | null> {
  const intent = await takeIntent(link);
  if (!intent) return null;
  try {
    await loginAnyway(link, intent);
    return null;
  } catch (error) {
    return (error as Error).message;
  }
}

/** Without a connection a name that has logged in here before leads to its journal. */
async function loginAnyway(link: AccountLink, intent: LoginIntent): Promise<void> {
  try {
    await switchLogin(link, intent);
  } catch (error) {
    const isUnreachable = error instanceof ServiceFailure && error.reason === 'no session';
    if (!(intent.remembered && isUnreachable && playRemembered(link, textOf(intent.name)))) throw error;
  }
}

function playRemembered(link: AccountLink, name: string): boolean {
  const player = rememberedPlayer(link.storage, name);
  if (!player || !readJournal(link.storage, player)) return false;
  if (player !== activeAccount(link.storage)) playWith(link, player);
  return true;
}

/** Each is handed out once. Without an answer there is none. */
async function takeIntent(link: AccountLink): Promise<LoginIntent | null> {
  try {
    const host = globalThis.OrvaneAndroid;
    if (host?.consumeAccount) return recordOf(JSON.parse(host.consumeAccount() ?? 'null'));
    if (!isServed()) return null;
    const read = async (response: Response) => (response.ok ? recordOf(await response.json()) : null);
    return await askPatiently(link, INTENT_ADDRESS, { cache: 'no-store' }, read, INTENT_ANSWER_MS);
  } catch {
    return null;
  }
}

async function tellLauncher(link: AccountLink, names: object): Promise<void> {
  if (!isServed()) return;
  try {
    const headers = { 'Content-Type': 'application/json' };
    // The page is about to be loaded anew.
    await link.ask(INTENT_ADDRESS, {
      method: 'POST',
      headers,
      body: JSON.stringify(names),
      keepalive: true,
    });
  } catch {
    // The launcher's list of names is a convenience.
  }
}
