import { textOf } from '../../../network/wire/wireText';
import { MAX_COMMAND, MAX_STATE } from '../../directRules';

// Messages travel in pieces: five numbers of four bytes each, then what fits.

export const CHUNK_HEADER = 20;
export const CHUNK_PAYLOAD = 12_288;
/** A codec frame's own header comes on top of its message. */
export const FRAME_HEADER = 12;
export const LAST_SEQUENCE = 0xffff_ffff;

const MAGIC = 0x4f52_5231;

export interface ReceivedMessage {
  data: Uint8Array<ArrayBuffer>;
  binary: boolean;
}

/** Puts messages together again. Throws at whatever another build or a damaged one sends. */
export interface ChunkAssembler {
  /** The message that this piece completes, or nothing. */
  push(chunk: unknown): ReceivedMessage | null;
  /** Whether a message has begun and isn't complete. */
  pending(): boolean;
  clear(): void;
}

interface Partial {
  sequence: number;
  flags: number;
  received: number;
  data: Uint8Array<ArrayBuffer>;
}

/** The longest message that a host sends, or that a guest does. */
export function longestMessage(fromHost: boolean, framed: boolean): number {
  return (fromHost ? MAX_STATE : MAX_COMMAND) + (framed ? FRAME_HEADER : 0);
}

export function encodeChunk(
  data: Uint8Array,
  binary: boolean,
  sequence: number,
  offset: number,
): Uint8Array<ArrayBuffer> {
  const payload = data.subarray(offset, offset + CHUNK_PAYLOAD);
  const chunk = new Uint8Array(CHUNK_HEADER + payload.length);
  const header = new DataView(chunk.buffer);
  header.setUint32(0, MAGIC);
  header.setUint32(4, sequence);
  header.setUint32(8, binary ? 1 : 0);
  header.setUint32(12, data.length);
  header.setUint32(16, offset);
  chunk.set(payload, CHUNK_HEADER);
  return chunk;
}

/** `hostSide`: it reads what a guest sends, which is short and text. */
export function createChunkAssembler(hostSide: boolean, framed: boolean): ChunkAssembler {
  const longest = longestMessage(!hostSide, framed);
  let last = 0;
  let message: Partial | null = null;
  return {
    push(chunk) {
      const isChunk = chunk instanceof ArrayBuffer && chunk.byteLength > CHUNK_HEADER;
      if (!isChunk || chunk.byteLength > CHUNK_HEADER + CHUNK_PAYLOAD) throw new Error('Invalid RTC chunk');
      const header = new DataView(chunk);
      const [magic, sequence, flags, size, offset] = [0, 4, 8, 12, 16].map((at) => header.getUint32(at));
      const length = chunk.byteLength - CHUNK_HEADER;
      const isKnown = magic === MAGIC && flags <= (hostSide ? 0 : 1);
      const isInside = size >= 1 && size <= longest && offset < size;
      if (!isKnown || !isInside || length !== Math.min(CHUNK_PAYLOAD, size - offset))
        throw new Error('Invalid RTC packet boundary');
      if (!message) {
        if (offset !== 0 || sequence !== last + 1) throw new Error('Invalid RTC packet sequence');
        message = { sequence, flags, received: 0, data: new Uint8Array(size) };
      }
      const { data } = message;
      const isNext = message.sequence === sequence && message.flags === flags && message.received === offset;
      if (!isNext || data.length !== size) throw new Error('Discontinuous RTC packet');
      data.set(new Uint8Array(chunk, CHUNK_HEADER), offset);
      message.received += length;
      if (message.received < size) return null;
      // Frames are read by the codec, which knows what is in them.
      if (flags === 0 && !framed) textOf(data);
      last = sequence;
      message = null;
      return { data, binary: flags === 1 };
    },
    pending: () => message !== null,
    clear() {
      message = null;
    },
  };
}
