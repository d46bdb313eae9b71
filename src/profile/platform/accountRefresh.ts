import { type AccountLink, isOffline } from './accountLink';
import { cloudRequest, ensureSession } from './accountService';
import { takeOver, uploadJournal, withLocalMatch } from './accountUpload';
import { activeAccount, readJournal, writeJournal } from './journalStore';

/** Uploads what the platform hasn't heard of, and takes over what other devices have changed meanwhile. */
export async function refreshAccount(link: AccountLink): Promise<void> {
  if (isOffline()) return;
  try {
    await ensureSession(link);
    await uploadJournal(link);
    const { bound, player, revision, data } = await cloudRequest(link, { action: 'read' });
    const journal = readJournal(link.storage, player);
    const isNewer = journal && journal.ops.length === 0 && journal.revision < revision;
    if (!bound || player !== activeAccount(link.storage) || !data || !isNewer) return;
    const newer = { ...journal, revision, data: withLocalMatch(data, journal.data) };
    writeJournal(link.storage, player, newer);
    takeOver(link, player, newer.data);
  } catch {
    // Without a connection the game goes on; the next refresh opens the session again.
    link.sessionReady = false;
  }
}
