import type { BattlePacket } from '../../../network/wire/battlePackets';
import { OrvaneRiVoWire } from '../../../network/wire/wireModule';
import { textOf } from '../../../network/wire/wireText';
import { createRowCodec } from '../../rowCodec';
import { FRAME_HEADER } from '../link/chunks';
import {
  CODEC_FORMAT,
  codecLimit,
  compressedCodecFrame,
  plainCodecFrame,
  readCodecFrame,
} from './codecFrame';
import { deflate, inflate } from './compression';

/** What the page tells its codec worker. */
export type CodecRequest =
  | { type: 'init'; hostSide: boolean; decodeFrames: boolean; profile: boolean }
  | { type: 'encode' | 'decode'; request: number; binary: boolean; data: ArrayBuffer };

export type CodecAnswer =
  | { type: 'ready'; format: string; decodeFrames: boolean }
  | {
      type: 'result';
      request: number;
      binary: boolean;
      /** The frame or the message, or else the packet that was in it, with the length of its message. */
      data?: ArrayBuffer;
      value?: unknown;
      size?: number;
      /** ms. */
      duration?: number;
    };

export interface CodecScope {
  postMessage(message: CodecAnswer, transfer?: ArrayBuffer[]): void;
  onmessage: ((event: { data: CodecRequest }) => void) | null;
}

type Result = { data: ArrayBuffer } | { value: unknown; size: number };
type Work = (data: Uint8Array<ArrayBuffer>, binary: boolean) => Promise<Result>;

/** Compresses and reads the messages of one link in this thread. */
export function serveCodec(scope: CodecScope): void {
  // Compression takes its time, and answers must keep the order of the requests.
  let last = Promise.resolve();
  let works: Record<'encode' | 'decode', Work> | null = null;
  let isProfiled = false;
  scope.onmessage = ({ data: message }) => {
    if (message.type === 'init') {
      const { hostSide, decodeFrames, profile } = message;
      works = { encode, decode: decodeFrames ? packetDecoder(hostSide) : messageDecoder(hostSide) };
      isProfiled = profile;
      scope.postMessage({ type: 'ready', format: CODEC_FORMAT, decodeFrames });
      return;
    }
    const { type, request, binary, data } = message;
    const carryOut = async () => {
      const start = performance.now();
      const result = await works?.[type](new Uint8Array(data), binary);
      if (!result) return;
      const duration = isProfiled ? { duration: performance.now() - start } : {};
      const transfer = 'data' in result ? [result.data] : [];
      scope.postMessage({ type: 'result', request, binary, ...result, ...duration }, transfer);
    };
    last = last.then(carryOut).catch((error) => {
      // Out of the promise, so that the page hears that this thread has failed.
      setTimeout(() => {
        throw error;
      });
    });
  };
}

const encode: Work = async (data, binary) => {
  const compressed = await deflate(data);
  const isShorter = compressed.length < data.length;
  const frame = isShorter
    ? compressedCodecFrame(compressed, data.length, binary)
    : plainCodecFrame(data, binary);
  return { data: frame.buffer };
};

function messageDecoder(hostSide: boolean): Work {
  const limit = codecLimit(hostSide, false);
  return async (frame, binary) => ({ data: (await messageOf(frame, binary, limit)).buffer });
}

/** Reads battles whole. Each frame builds on the one before. */
function packetDecoder(hostSide: boolean): Work {
  const limit = codecLimit(hostSide, false);
  const frames = OrvaneRiVoWire.createDecoder();
  const rows = createRowCodec(true);
  return async (frame, binary) => {
    const message = await messageOf(frame, binary, limit);
    const packet = binary ? OrvaneRiVoWire.unpack(message) : JSON.parse(textOf(message));
    return { value: rows.process(frames.decode(packet as BattlePacket)), size: message.length };
  };
}

async function messageOf(
  frame: Uint8Array<ArrayBuffer>,
  binary: boolean,
  limit: number,
): Promise<Uint8Array<ArrayBuffer>> {
  const { size, compressed } = readCodecFrame(frame, binary, limit);
  const payload = frame.slice(FRAME_HEADER);
  return compressed ? inflate(payload, size) : payload;
}
