import { MAX_COMMAND, MAX_STATE } from '../../directRules';
import { FRAME_HEADER } from '../link/chunks';

// A message as it travels: three numbers of four bytes each, then the message itself or its compressed form.

export const CODEC_FORMAT = 'orv-zlib-1';

const COMPRESSED = 1;
const BINARY = 2;

export interface CodecFrame {
  /** Bytes of the message, and of what travels of it. */
  size: number;
  length: number;
  compressed: boolean;
  binary: boolean;
}

/** The longest message in one direction: hosts send battles, guests commands. */
export function codecLimit(hostSide: boolean, encoding: boolean): number {
  return hostSide === encoding ? MAX_STATE : MAX_COMMAND;
}

/** Reads what a frame says of itself. Throws unless all of it fits together. */
export function readCodecFrame(frame: unknown, binary: unknown, limit = MAX_STATE): CodecFrame {
  const isFrame = frame instanceof Uint8Array && frame.length > FRAME_HEADER;
  if (!isFrame || frame.length > limit + FRAME_HEADER || typeof binary !== 'boolean')
    throw new Error('Direct codec frame limit');
  const header = new DataView(frame.buffer, frame.byteOffset, FRAME_HEADER);
  const [flags, size, length] = [0, 4, 8].map((at) => header.getUint32(at));
  const compressed = (flags & COMPRESSED) !== 0;
  const isKnown = flags <= (COMPRESSED | BINARY) && ((flags & BINARY) !== 0) === binary;
  const isInside = size >= 1 && size <= limit && length === frame.length - FRAME_HEADER;
  if (!isKnown || !isInside || (compressed ? length >= size : length !== size))
    throw new Error('Direct codec frame boundary');
  return { size, length, compressed, binary };
}

/** The message as it is. */
export function plainCodecFrame(data: Uint8Array, binary: boolean): Uint8Array<ArrayBuffer> {
  return frameOf(data, data.length, binary ? BINARY : 0);
}

export function compressedCodecFrame(
  data: Uint8Array,
  size: number,
  binary: boolean,
): Uint8Array<ArrayBuffer> {
  return frameOf(data, size, COMPRESSED | (binary ? BINARY : 0));
}

function frameOf(payload: Uint8Array, size: number, flags: number): Uint8Array<ArrayBuffer> {
  const frame = new Uint8Array(FRAME_HEADER + payload.length);
  const header = new DataView(frame.buffer);
  header.setUint32(0, flags);
  header.setUint32(4, size);
  header.setUint32(8, payload.length);
  frame.set(payload, FRAME_HEADER);
  return frame;
}

/** Answers how long the message is. */
export function checkCodecPacket(
  { data, binary }: { data?: unknown; binary?: unknown },
  limit: number,
): number {
  const isMessage = data instanceof Uint8Array && data.length >= 1 && data.length <= limit;
  if (!isMessage || typeof binary !== 'boolean') throw new Error('Direct codec packet limit');
  return data.length;
}
