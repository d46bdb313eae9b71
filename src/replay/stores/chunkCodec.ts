import type { RecordingChunk } from '../recordingTypes';
import { packChunk, plainChunk, unpackChunk, unpackFrame, validateChunkEncoding } from '../rowPacking';

/** A chunk as it is stored. */
export interface StoredChunk {
  blob: Uint8Array<ArrayBuffer>;
  /** By gzip; else the plain JSON text. */
  compressed: boolean;
}

export interface EncodedChunk extends StoredChunk {
  /** Size of the JSON text. */
  sourceBytes: number;
}

/** Unpacking goes on for so many ms before frames and input get their turn. */
const SLICE = 4;

export async function encodeChunk(chunk: RecordingChunk): Promise<EncodedChunk> {
  const source = new TextEncoder().encode(JSON.stringify(packChunk(chunk)));
  const compressed = typeof CompressionStream === 'function';
  const blob = compressed ? await throughStream(source, new CompressionStream('gzip')) : source;
  return { blob, compressed, sourceBytes: source.length };
}

/** How a chunk is wanted: with its rows as they are stored, plain, or plain with time for frames in between. */
export type ChunkUse = 'file' | 'whole' | 'playback';

export async function decodeChunk({ blob, compressed }: StoredChunk, use: ChunkUse): Promise<RecordingChunk> {
  const source = compressed ? await throughStream(blob, new DecompressionStream('gzip')) : blob;
  const chunk: RecordingChunk = JSON.parse(new TextDecoder().decode(source));
  if (use === 'file') return chunk;
  return use === 'playback' && chunk.encoding ? unpackInSlices(chunk) : unpackChunk(chunk);
}

async function unpackInSlices(chunk: RecordingChunk): Promise<RecordingChunk> {
  validateChunkEncoding(chunk);
  const last = new Map();
  const frames = [];
  let since = performance.now();
  for (const frame of chunk.frames) {
    if (performance.now() - since >= SLICE) {
      await new Promise((resolve) => setTimeout(resolve));
      since = performance.now();
    }
    frames.push(unpackFrame(frame, last));
  }
  return plainChunk(chunk, frames);
}

async function throughStream(
  bytes: Uint8Array<ArrayBuffer>,
  { readable, writable }: CompressionStream | DecompressionStream,
): Promise<Uint8Array<ArrayBuffer>> {
  const writer = writable.getWriter();
  // Damaged bytes fail both ends; the reader tells.
  writer.write(bytes).catch(() => {});
  writer.close().catch(() => {});
  return new Uint8Array(await new Response(readable).arrayBuffer());
}
