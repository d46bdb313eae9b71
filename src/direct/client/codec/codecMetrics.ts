import type { CodecJob } from './codecQueues';

/** Bytes of the messages and of what travelled of them; ms only where they are measured. */
export interface CodecMetrics {
  rawSent: number;
  wireSent: number;
  rawReceived: number;
  wireReceived: number;
  encodeMs: number;
  decodeMs: number;
  maxEncodeMs: number;
  maxDecodeMs: number;
}

export function newMetrics(): CodecMetrics {
  const bytes = { rawSent: 0, wireSent: 0, rawReceived: 0, wireReceived: 0 };
  return { ...bytes, encodeMs: 0, decodeMs: 0, maxEncodeMs: 0, maxDecodeMs: 0 };
}

/** `frameLength`: of the frame that was made of an outgoing message. */
export function countJob(
  metrics: CodecMetrics,
  { kind, size, wireSize }: CodecJob,
  frameLength: number,
  duration: unknown,
): void {
  const ms = Number.isFinite(duration) && (duration as number) >= 0 ? (duration as number) : 0;
  if (kind === 'encode') {
    metrics.rawSent += size;
    metrics.wireSent += frameLength;
    metrics.encodeMs += ms;
    metrics.maxEncodeMs = Math.max(metrics.maxEncodeMs, ms);
  } else {
    metrics.rawReceived += size;
    metrics.wireReceived += wireSize;
    metrics.decodeMs += ms;
    metrics.maxDecodeMs = Math.max(metrics.maxDecodeMs, ms);
  }
}
