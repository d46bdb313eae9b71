import { type IDBPDatabase, openDB } from 'idb';
import type { SaveHeader } from './directRoom';
import { matchKey } from './roomSettings';

/** What this device keeps of a shared battle that it hosts. */
export interface ResumeRecord {
  match: string;
  /** As the battle made it; whoever reads it has to check it. */
  snapshot: unknown;
}

/** By key; "signer" holds the pair of keys with which this device proves its seat. */
export interface ResumeValues {
  header: SaveHeader;
  record: ResumeRecord;
  signer: unknown;
}

export interface ResumeStore {
  read<Key extends keyof ResumeValues>(key: Key): Promise<ResumeValues[Key] | undefined>;
  /** All or nothing. Asks for the values when they are copied, and not before. */
  writeResume(values: () => Partial<ResumeValues> | null): Promise<void>;
  /** The saved battle, if it is the one of this room. */
  readSnapshot(room: { id: string; seed: number }): Promise<unknown>;
}

const STORE = 'data';

/** The page and the worker of a battle open the same one. It keeps maps and sets as they are. */
export function openResumeStore(): ResumeStore {
  let database: Promise<IDBPDatabase> | null = null;
  const open = () => {
    database ??= openDB('orv-direct-resume', 1, { upgrade: (db) => void db.createObjectStore(STORE) });
    return database;
  };
  const read: ResumeStore['read'] = async (key) => (await open()).get(STORE, key);
  return {
    read,
    async writeResume(values) {
      const db = await open();
      const entries = Object.entries(values() ?? {});
      if (entries.length === 0) return;
      const transaction = db.transaction(STORE, 'readwrite');
      const { store, done } = transaction;
      try {
        await Promise.all([...entries.map(([key, value]) => store.put(value, key)), done]);
      } catch (error) {
        // A value that can't be copied must not leave the others behind.
        if (!transaction.error) transaction.abort();
        await done.catch(() => {});
        throw error;
      }
    },
    async readSnapshot(room) {
      const record = await read('record');
      if (record?.match !== matchKey(room) || !record.snapshot) throw new Error('直连存档已变化');
      return record.snapshot;
    },
  };
}
