/*
 * Keeps recordings in IndexedDB, the records in one store and their chunks in another. The
 * connection is opened once, when the object is made, and each database operation waits for it
 * before it starts a transaction. Single requests share one helper, while renewing and pruning
 * keep one transaction open over several steps. A promise resolves at the end of the transaction,
 * not at the answer of the request, so a write that was answered has also been committed.
 */
import { MIN_FREE, type RecordingMeta } from '../recordingTypes';
import type { StoredChunk } from './chunkCodec';
import { type ChunkRow, LOW_SPACE, RecordingStore } from './recordingStore';
import { removalRows } from './retention';

/** Recordings in the page's own database. It opens at once; a failure shows at the first operation. */
export class PageStore extends RecordingStore {
  readonly ready = openHistory();

  constructor() {
    super();
    // Marks a failed opening as handled, so that it raises no unhandled rejection before anyone
    // has asked for something. `ready` itself stays rejected, and whoever awaits it later still
    // gets the error.
    this.ready.catch(() => {});
  }

  async put(meta: RecordingMeta): Promise<void> {
    await this.request('matches', 'readwrite', (matches) => matches.put(meta));
  }

  list(): Promise<RecordingMeta[]> {
    return this.request('matches', 'readonly', (matches) => matches.getAll());
  }

  override async isLost({ id, parts }: RecordingMeta): Promise<boolean> {
    // A recording without parts may not have been stored yet, so its missing row proves nothing.
    return parts.length > 0 && !(await this.request('matches', 'readonly', (matches) => matches.count(id)));
  }

  /** In one go: a page in the background may wait long between two steps, while another one deletes recordings. */
  override async renew(meta: RecordingMeta): Promise<void> {
    const transaction = (await this.ready).transaction('matches', 'readwrite');
    const matches = transaction.objectStore('matches');
    const last = matches.count(meta.id);
    // The put has to be issued in this callback, while the transaction is still active. With one
    // part the row may be new and is written anyway; with two parts and a count of 0 another page
    // has deleted it, and nothing is written.
    last.onsuccess = () => {
      if (last.result > 0 || meta.parts.length === 1) matches.put(meta);
    };
    await completed(transaction, last);
  }

  async chunk(id: string, index: number): Promise<StoredChunk | null> {
    const row: ChunkRow | undefined = await this.request('chunks', 'readonly', (chunks) =>
      chunks.get([id, index]),
    );
    return row ?? null;
  }

  async putChunk(row: ChunkRow): Promise<void> {
    try {
      await this.request('chunks', 'readwrite', (chunks) => chunks.put(row));
    } catch (error) {
      throw (error as Error).name === 'QuotaExceededError' ? new Error(LOW_SPACE) : error;
    }
  }

  async prune(activeIds: readonly string[], remove?: string): Promise<void> {
    const transaction = (await this.ready).transaction(['matches', 'chunks'], 'readwrite');
    const matches = transaction.objectStore('matches');
    const chunks = transaction.objectStore('chunks');
    const rows: IDBRequest<RecordingMeta[]> = matches.getAll();
    rows.onsuccess = () => {
      for (const { id } of removalRows(rows.result, activeIds, remove)) {
        matches.delete(id);
        // Keys that are arrays compare entry by entry, so the range holds each index from 0 up
        // under this id and no chunk of another one.
        chunks.delete(IDBKeyRange.bound([id, 0], [id, Number.POSITIVE_INFINITY]));
      }
    };
    await completed(transaction, rows);
  }

  protected override async checkSpace(bytes: number): Promise<void> {
    const { quota = 0, usage = 0 } = await estimate();
    // A quota of 0 means that the browser gave none, and then the write goes ahead.
    if (quota > 0 && quota - usage < MIN_FREE + bytes) throw new Error(LOW_SPACE);
  }

  private async request<T>(
    name: 'matches' | 'chunks',
    mode: IDBTransactionMode,
    ask: (store: IDBObjectStore) => IDBRequest<T>,
  ): Promise<T> {
    const transaction = (await this.ready).transaction(name, mode);
    // The request is made right after the transaction, with no await between them: an idle
    // transaction would commit and refuse it.
    return completed(transaction, ask(transaction.objectStore(name)));
  }
}

/**
 * What `indexedDB.open` throws at once also becomes a rejection, because it happens inside the
 * promise's executor.
 */
function openHistory(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open('orvane-session-history', 1);
    opening.onupgradeneeded = () => {
      opening.result.createObjectStore('matches', { keyPath: 'id' });
      opening.result.createObjectStore('chunks', { keyPath: ['id', 'index'] });
    };
    opening.onsuccess = () => resolve(opening.result);
    opening.onerror = () => reject(opening.error);
    opening.onblocked = () => reject(new Error('战局存储被其它页面占用'));
  });
}

/** The answer of a request, once everything that its transaction wrote is safe. */
function completed<T>(transaction: IDBTransaction, request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    // A transaction can still abort after its request has succeeded, for example when the quota
    // runs out at the commit.
    transaction.oncomplete = () => resolve(request.result);
    transaction.onabort = () => reject(transaction.error ?? new Error('战局存储失败'));
  });
}

/** Empty where the browser can't tell. */
async function estimate(): Promise<StorageEstimate> {
  try {
    return await navigator.storage.estimate();
  } catch {
    return {};
  }
}
