import { MAX_STATE } from '../../directRules';
import type { NamedTimers } from '../namedTimers';
import { CHUNK_HEADER, CHUNK_PAYLOAD, encodeChunk, FRAME_HEADER, LAST_SEQUENCE } from './chunks';

export interface LinkMessage {
  data: Uint8Array;
  binary: boolean;
  /** Whatever the sender wants to hear again when the message has left. */
  id?: unknown;
}

interface Entry extends LinkMessage {
  sequence: number;
  /** So much of it has left. */
  offset: number;
}

/** The link whose messages wait here. */
export interface SendingLink {
  readonly timers: NamedTimers;
  /** Nothing unless the link is open. */
  openChannel(): RTCDataChannel | null;
  sent(id: unknown): void;
  close(reason: string): void;
}

/** Messages on their way into the channel, which takes only so much at a time. */
export interface SendQueue {
  /** Whether the link is still open afterwards. */
  add(message: LinkMessage): boolean;
  pump(): void;
  clear(): void;
  bytes(): number;
  packets(): number;
  /** All that has left, headers included. */
  sentBytes(): number;
}

const SLOW_PEER = 'RTC slow peer; snapshot required';
/** The channel's buffer calls for more below the first, and gets none above the second. */
export const LOW_WATER = 32_768;
const HIGH_WATER = 65_536;
const MOST_MESSAGES = 64;
/** ms. */
const RETRY = 25;
const SLOW_PEER_MS = 10_000;

export function createSendQueue(link: SendingLink, framed: boolean): SendQueue {
  const mostBytes = MAX_STATE + (framed ? MOST_MESSAGES * FRAME_HEADER : 0);
  const queue: Entry[] = [];
  let bytes = 0;
  let sequence = 0;
  let sentBytes = 0;
  let isPumping = false;

  /** False: the channel is full. */
  const sendChunk = (channel: RTCDataChannel, entry: Entry): boolean => {
    const { data, binary, offset } = entry;
    const length = Math.min(CHUNK_PAYLOAD, data.length - offset);
    if (channel.bufferedAmount + CHUNK_HEADER + length > HIGH_WATER) return false;
    channel.send(encodeChunk(data, binary, entry.sequence, offset));
    sentBytes += CHUNK_HEADER + length;
    entry.offset += length;
    link.timers.stop('slow peer');
    return true;
  };
  const empty = () => {
    for (let channel = link.openChannel(); channel && queue.length > 0; channel = link.openChannel()) {
      const [head] = queue;
      if (!sendChunk(channel, head)) {
        waitForRoom();
        return;
      }
      if (head.offset < head.data.length) continue;
      queue.shift();
      bytes -= head.data.length;
      link.sent(head.id);
    }
  };
  const waitForRoom = () => {
    const { timers } = link;
    if (!timers.has('slow peer')) timers.start('slow peer', SLOW_PEER_MS, () => link.close(SLOW_PEER));
    timers.start('send retry', RETRY, pump);
  };
  const pump = () => {
    if (isPumping || link.timers.has('send retry')) return;
    isPumping = true;
    try {
      empty();
    } catch {
      link.close('RTC send failed');
    } finally {
      isPumping = false;
    }
  };
  return {
    add({ data, binary, id }) {
      if (queue.length >= MOST_MESSAGES || bytes + data.length > mostBytes || sequence >= LAST_SEQUENCE) {
        link.close(SLOW_PEER);
        return false;
      }
      sequence++;
      queue.push({ data: data.slice(), binary, id, sequence, offset: 0 });
      bytes += data.length;
      pump();
      return link.openChannel() !== null;
    },
    pump,
    clear() {
      queue.length = 0;
      bytes = 0;
    },
    bytes: () => bytes,
    packets: () => queue.length,
    sentBytes: () => sentBytes,
  };
}
