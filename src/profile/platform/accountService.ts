import { fieldsOf } from '../../rules/outsideRecord';
import { type AccountAnswer, readAnswer, textOf } from './accountAnswer';
import { type AccountLink, isServed } from './accountLink';
import { confirmProfile } from './confirmedProfile';
import { activeAccount, writeAccess, writeAccountName } from './journalStore';
import { type PlatformPolicy, policyOf } from './platformPolicy';
import { applyName } from './playerName';

const ACCOUNT_ANSWER_MS = 6000;

/** Why the service did not do what it was asked; the message is for the player. */
export class ServiceFailure extends Error {
  constructor(
    message: string,
    readonly reason: 'refused' | 'busy' | 'no session',
  ) {
    super(message);
  }
}

/** Opens the player's session with the service, unless there is one. */
export function ensureSession(link: AccountLink): Promise<void> {
  if (link.sessionReady) return Promise.resolve();
  link.session ??= openSession(link).finally(() => {
    link.session = null;
  });
  return link.session;
}

/** One request about the account; answers what the service made of it, or fails with a `ServiceFailure`. */
export async function cloudRequest(
  link: AccountLink,
  body: Readonly<Record<string, unknown>>,
): Promise<AccountAnswer> {
  const reply = await post(link, '/api/lobby/account', body);
  if (reply?.status === 401) link.sessionReady = false;
  if (!reply?.ok) {
    const { message, error } = fieldsOf(reply?.body);
    const reason = reply?.status === 425 ? 'busy' : 'refused';
    throw new ServiceFailure(textOf(message) || textOf(error) || '账号同步失败，请重新进入大厅', reason);
  }
  const answer = readAnswer(reply.body);
  const active = activeAccount(link.storage);
  const policy = policyOf(answer.access);
  if (answer.bound && answer.player === active) confirmProfile(answer, policy);
  if (answer.access && (!active || answer.player === active)) {
    setPolicy(link, policy);
    keep('What the platform allows', () => writeAccess(link.storage, active, answer.access));
  }
  return answer;
}

/** From now on battles are scored by it. */
export function setPolicy(link: AccountLink, policy: PlatformPolicy): void {
  link.policy = policy;
  if (link.account) link.account.rules = policy;
}

async function openSession(link: AccountLink): Promise<void> {
  const reply = await post(link, '/api/lobby/session', {});
  if (!reply?.ok) throw new ServiceFailure('平台暂不可用，本机记录已保留', 'no session');
  link.sessionReady = true;
  const { bound, player, name } = fieldsOf(fieldsOf(reply.body).profile);
  const active = activeAccount(link.storage);
  if (!bound || player !== active) return;
  applyName(textOf(name));
  keep('The name of the account', () => writeAccountName(link.storage, active, textOf(name)));
}

interface Reply {
  ok: boolean;
  status: number;
  body: unknown;
}

/** Nothing when no answer came, or none that can be read. */
async function post(link: AccountLink, address: string, body: object): Promise<Reply | null> {
  if (!isServed()) return null;
  const request: RequestInit = {
    method: 'POST',
    credentials: 'same-origin',
    cache: 'no-store',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  };
  try {
    return await askPatiently(link, address, request, async (response) => {
      return { ok: response.ok, status: response.status, body: await readBody(response) };
    });
  } catch {
    return null;
  }
}

/** Fails when the answer can't be read in time. */
export async function askPatiently<Answer>(
  link: AccountLink,
  address: string,
  request: RequestInit,
  read: (response: Response) => Promise<Answer>,
  patience = ACCOUNT_ANSWER_MS,
): Promise<Answer> {
  const giveUp = new AbortController();
  const timer = setTimeout(() => giveUp.abort(), patience);
  try {
    return await read(await link.ask(address, { ...request, signal: giveUp.signal }));
  } finally {
    clearTimeout(timer);
  }
}

/** A refusal may come without a text; a success may not. */
async function readBody(response: Response): Promise<unknown> {
  try {
    return await response.json();
  } catch (error) {
    if (response.ok) throw error;
    return null;
  }
}

/** The next start goes by it until the service answers again. */
function keep(what: string, write: () => void): void {
  try {
    write();
  } catch (error) {
    console.warn(`${what} is not stored:`, error);
  }
}
