import type { AccessTicket } from '../../page/handles/sessionHandles';
import type { Packet } from '../../records/orderPackets';
import { fieldsOf } from '../../rules/outsideRecord';
import { COMPACT_PROTOCOL } from '../wire/compactFrame';
import { createDecoder } from '../wire/frameDecoder';
import { unpack } from '../wire/wireModule';
import { byteLength } from '../wire/wireText';

/** The line to the battle on the world server. */
export interface BattleSocket {
  isOpen(): boolean;
  /** Already closing, or closed. */
  isEnding(): boolean;
  /** Bytes that have not left yet. */
  buffered(): number;
  /** Frames come as differences and bytes. */
  isCompact(): boolean;
  send(text: string): void;
  close(code: number, reason: string): void;
  /** Closes it, and nobody hears of it any more. */
  drop(code?: number): void;
}

export interface SocketListener {
  /** Something came, whatever it was. */
  heard(bytes: number): void;
  packet(packet: Packet): void;
  /** What came can't be read. */
  damaged(error: unknown): void;
  failed(): void;
  closed(code: number, reason: string): void;
}

export type OpenSocket = (ticket: AccessTicket, listener: SocketListener) => BattleSocket;

const PROTOCOL = 'orv.room.v1';
const PORT = '18770';

/** Throws at a ticket that leads elsewhere. */
export const openBattleSocket: OpenSocket = (ticket, listener) => {
  if (portOf(ticket.endpoint) !== PORT) throw new Error('联机端口必须保持18770');
  const socket = new WebSocket(addressOf(ticket), [PROTOCOL, `auth.${ticket.token}`, COMPACT_PROTOCOL]);
  socket.binaryType = 'arraybuffer';
  const decoder = createDecoder();
  const isCompact = () => socket.protocol === COMPACT_PROTOCOL;

  socket.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
    listener.heard(typeof data === 'string' ? byteLength(data) : data.byteLength);
    let packet: Packet;
    try {
      packet = packetOf(typeof data === 'string' ? JSON.parse(data) : unpack(data));
      if (isCompact()) packet = decoder.decode(packet);
    } catch (error) {
      listener.damaged(error);
      return;
    }
    listener.packet(packet);
  };
  socket.onerror = () => listener.failed();
  socket.onclose = ({ code, reason }) => listener.closed(code, reason);

  return {
    isOpen: () => socket.readyState === WebSocket.OPEN,
    isEnding: () => socket.readyState >= WebSocket.CLOSING,
    buffered: () => socket.bufferedAmount,
    isCompact,
    send: (text) => socket.send(text),
    close: (code, reason) => socket.close(code, reason),
    drop(code) {
      socket.onmessage = null;
      socket.onerror = null;
      socket.onclose = null;
      socket.close(code);
    },
  };
};

function packetOf(value: unknown): Packet {
  if (typeof fieldsOf(value).type !== 'string') throw new Error('No battle packet');
  return value as Packet;
}

function portOf(endpoint = ''): string {
  try {
    return new URL(endpoint).port;
  } catch {
    return '';
  }
}

/** The battle's server stands behind the page's own site. */
function addressOf({ roomPath = '' }: AccessTicket): string {
  const { pathname, search } = new URL(roomPath, location.href);
  return `${location.protocol === 'https:' ? 'wss:' : 'ws:'}//${location.host}${pathname}${search}`;
}
