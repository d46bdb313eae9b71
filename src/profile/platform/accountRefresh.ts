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
    const answer = await cloudRequest(link, { action: 'read' });
    const id = activeAccount(link.storage);
    const journal = readJournal(link.storage, id);
    if (!journal || !answer.bound || answer.player !== id) return;
    if (answer.data && journal.ops.length === 0 && journal.revision < answer.revision) {
      journal.data = withLocalMatch(answer.data, journal.data);
      journal.revision = answer.revision;
      writeJournal(link.storage, id, journal);
    }
    // Another page of this device may have been quicker.
    takeOver(link, id, journal.data);
  } catch {
    // Without a connection the game goes on; the next refresh opens the session again.
    link.sessionReady = false;
  }
}
