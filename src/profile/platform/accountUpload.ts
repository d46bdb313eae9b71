import { cleanAccount } from '../account/accountRecord';
import { adoptRecord, announce } from '../account/accountTransaction';
import type { AccountAnswer } from './accountAnswer';
import { type AccountLink, isOffline } from './accountLink';
import { cloudRequest, ServiceFailure } from './accountService';
import type { AccountJournal } from './journalStore';
import { activeAccount, readJournal, writeJournal } from './journalStore';

const BATCH = 12;
/** Characters; a single larger change still goes alone. */
const LONGEST_BATCH = 36_000;
const BUSY_WAIT = 3000;

/**
 * Tells the platform of all changes that it hasn't confirmed yet, beginning when the current work is done. Only one
 * upload runs at a time; who asks meanwhile waits for the same one. It never fails: the reason stays for the player.
 */
export function uploadJournal(link: AccountLink): Promise<void> | undefined {
  const id = activeAccount(link.storage);
  if (!id || isOffline()) return undefined;
  link.upload ??= Promise.resolve().then(() => uploadAll(link, id));
  return link.upload;
}

async function uploadAll(link: AccountLink, id: string): Promise<void> {
  try {
    while (activeAccount(link.storage) === id) {
      const journal = readJournal(link.storage, id);
      // From here to the end nothing may wait: a change made meanwhile would rely on this upload.
      if (!journal?.ops.length) break;
      if (!(await uploadBatch(link, id, journal))) break;
    }
  } catch (error) {
    link.uploadError = (error as Error).message;
    if (error instanceof ServiceFailure && error.reason === 'busy') {
      setTimeout(() => uploadJournal(link), BUSY_WAIT);
    }
  } finally {
    link.upload = null;
  }
}

/** False when another record has taken the journal's place meanwhile. */
async function uploadBatch(
  link: AccountLink,
  id: string,
  { revision, ops, settlements }: AccountJournal,
): Promise<boolean> {
  const batch = nextBatch({ ops, settlements });
  const answer = await cloudRequest(link, { action: 'save', player: id, revision, ...batch });
  if (!answer.data) throw new ServiceFailure('账号同步失败，请重新进入大厅', 'refused');
  const now = readJournal(link.storage, id);
  if (now?.revision !== revision) return false;
  confirmBatch(now, batch, answer);
  writeJournal(link.storage, id, now);
  link.uploadError = '';
  if (now.ops.length === 0) takeOver(link, id, now.data);
  return true;
}

type Batch = Pick<AccountJournal, 'ops' | 'settlements'>;

function nextBatch({ ops, settlements }: Batch): Batch {
  let count = Math.min(BATCH, ops.length);
  const batch = () => ({ ops: ops.slice(0, count), settlements: settlements.slice(0, count) });
  while (count > 1 && JSON.stringify(batch()).length > LONGEST_BATCH) count -= 1;
  return batch();
}

function confirmBatch(journal: AccountJournal, batch: Batch, answer: AccountAnswer): void {
  // Another page of this device may have uploaded the same changes: what stands there now is newer.
  const count = batch.settlements.findIndex(({ id }, index) => journal.settlements[index]?.id !== id);
  const confirmed = count < 0 ? batch.ops.length : count;
  journal.ops.splice(0, confirmed);
  journal.settlements.splice(0, confirmed);
  journal.revision = answer.revision;
  if (answer.adjusted) journal.adjusted = true;
  if (journal.ops.length === 0 && answer.data) journal.data = withLocalMatch(answer.data, journal.data);
}

/** The platform's record with the matches of this device, which it never knows. */
export function withLocalMatch(
  data: AccountJournal['data'],
  local: AccountJournal['data'] | undefined,
): AccountJournal['data'] {
  if (!local) return data;
  const { nextMatch, activeMatches, currentMatch, settledMatches } = local;
  return { ...data, nextMatch, activeMatches, currentMatch, settledMatches };
}

/** The page goes on with what the journal holds now, if it plays with that account. */
export function takeOver(link: AccountLink, id: string, data: AccountJournal['data']): void {
  const { account, accountId } = link;
  if (!account || accountId !== id) return;
  const record = cleanAccount(data);
  if (JSON.stringify(record) === JSON.stringify(account)) return;
  adoptRecord(account, record);
  announce();
}
