import type { RecordingChunk, RecordingMeta } from '../recordingTypes';
import { type ChunkUse, decodeChunk, type EncodedChunk, encodeChunk, type StoredChunk } from './chunkCodec';

export interface ChunkRow extends StoredChunk {
  id: string;
  index: number;
}

export interface ChunkSizes {
  sourceBytes: number;
  storedBytes: number;
}

export const LOW_SPACE = '可用存储不足，已保留可回看的部分';

/** Keeps recordings. Every operation completes later, and fails with a message for the player. */
export abstract class RecordingStore {
  abstract put(meta: RecordingMeta): Promise<void>;
  abstract list(): Promise<RecordingMeta[]>;
  /** Null when there is none. */
  abstract chunk(id: string, index: number): Promise<StoredChunk | null>;
  abstract putChunk(row: ChunkRow): Promise<void>;
  /** Applies the retention rule, or deletes what `remove` names; "*" is everything. */
  abstract prune(activeIds: readonly string[], remove?: string): Promise<void>;

  /** `remaining`: bytes of JSON text that the recording may still grow by. */
  async writeChunk(
    id: string,
    index: number,
    chunk: RecordingChunk,
    remaining?: number,
  ): Promise<ChunkSizes> {
    return this.writeEncoded(id, index, await encodeChunk(chunk), remaining);
  }

  async writeEncoded(
    id: string,
    index: number,
    { blob, compressed, sourceBytes }: EncodedChunk,
    remaining = Number.POSITIVE_INFINITY,
  ): Promise<ChunkSizes> {
    if (sourceBytes > remaining) throw new Error('本局原始记录达到 2 GiB 上限，已保留可回看的部分');
    await this.checkSpace(blob.length);
    await this.putChunk({ id, index, blob, compressed });
    return { sourceBytes, storedBytes: blob.length };
  }

  async readChunk(id: string, index: number, use: ChunkUse = 'whole'): Promise<RecordingChunk> {
    const stored = await this.chunk(id, index);
    if (!stored) throw new Error('战局分块缺失');
    try {
      return await decodeChunk(stored, use);
    } catch (error) {
      console.warn(`Part ${index} of the recording ${id} is damaged:`, error);
      throw new Error('战局分块损坏');
    }
  }

  /** Whether another page has deleted a recording that this one writes. A host shows a single page. */
  async isLost(_meta: RecordingMeta): Promise<boolean> {
    return false;
  }

  /** Puts the record in the place of its last version, unless the recording is lost. */
  renew(meta: RecordingMeta): Promise<void> {
    return this.put(meta);
  }

  /** Null when a chunk is missing. */
  async size({ id, parts }: RecordingMeta): Promise<number | null> {
    let bytes = 0;
    for (const { index } of parts) {
      const stored = await this.chunk(id, index);
      if (!stored) return null;
      bytes += stored.blob.length;
    }
    return bytes;
  }

  /** Fails when so many more bytes would fill the device. */
  protected async checkSpace(_bytes: number): Promise<void> {}
}
