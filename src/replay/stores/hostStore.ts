import { fromBase64, toBase64 } from '../../page/base64';
import type { RecordingMeta } from '../recordingTypes';
import type { StoredChunk } from './chunkCodec';
import { nativeHost, requestNatively } from './nativeHost';
import { type ChunkRow, LOW_SPACE, RecordingStore } from './recordingStore';
import { removalRows } from './retention';

const ADDRESS = '/api/terminal/replay';
/** Pages of other sites can't send it, so the host knows its own page by it. */
const OWN_PAGE = { 'X-Orv-Replay': '1' };
const MAX_PRUNED = 512;

/**
 * Recordings kept by whoever runs the page: an app answers through its bridge, a desktop host on its own
 * address.
 */
export class HostStore extends RecordingStore {
  async put(meta: RecordingMeta): Promise<void> {
    await this.call('meta', { meta });
  }

  async list(): Promise<RecordingMeta[]> {
    return (await this.call('list')) as RecordingMeta[];
  }

  async chunk(id: string, index: number): Promise<StoredChunk | null> {
    if (!nativeHost()) return readBytes(id, index);
    const stored = (await this.call('read', { id, index })) as {
      encoded: string;
      compressed: boolean;
    } | null;
    return stored && { blob: fromBase64(stored.encoded), compressed: stored.compressed };
  }

  async putChunk({ id, index, blob, compressed }: ChunkRow): Promise<void> {
    if (nativeHost()) await this.call('chunk', { id, index, encoded: toBase64(blob), compressed });
    else await writeBytes({ id, index, blob, compressed });
  }

  async prune(activeIds: readonly string[], remove?: string): Promise<void> {
    const ids = removalRows(await this.list(), activeIds, remove).map(({ id }) => id);
    for (let at = 0; at < ids.length; at += MAX_PRUNED) {
      await this.call('prune', { ids: ids.slice(at, at + MAX_PRUNED) });
    }
  }

  private async call(action: string, fields: object = {}): Promise<unknown> {
    const request = JSON.stringify({ action, ...fields });
    const host = nativeHost();
    if (host) return requestNatively(host, request);
    const headers = { 'Content-Type': 'application/json', ...OWN_PAGE };
    const answer = await fetch(ADDRESS, { method: 'POST', headers, body: request });
    if (!answer.ok) throw new Error('本地回看读写失败');
    return answer.json();
  }
}

async function writeBytes({ id, index, blob, compressed }: ChunkRow): Promise<void> {
  const address = `${ADDRESS}?action=write&id=${id}&index=${index}&gzip=${compressed ? 1 : 0}`;
  const answer = await fetch(address, { method: 'POST', headers: OWN_PAGE, body: blob });
  if (answer.status === 507) throw new Error(LOW_SPACE);
  if (!answer.ok) throw new Error('本地回看写入失败');
}

/** The answer's first byte tells whether the rest is compressed. */
async function readBytes(id: string, index: number): Promise<StoredChunk | null> {
  const address = `${ADDRESS}?action=read&id=${id}&index=${index}`;
  const answer = await fetch(address, { method: 'POST', headers: OWN_PAGE });
  if (answer.status === 404) return null;
  if (!answer.ok) throw new Error('本地回看读取失败');
  const bytes = new Uint8Array(await answer.arrayBuffer());
  return { blob: bytes.slice(1), compressed: bytes[0] === 1 };
}
