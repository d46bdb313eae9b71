import type { BattleFrame, BattlePacket } from '../../network/wire/battlePackets';
import type { FrameEncoder } from '../../network/wire/frameEncoder';
import type { OrvaneRiVoWire } from '../../network/wire/wireModule';
import { MAX_STATE } from '../directRules';
import { createPoseSampler, type PoseSampler } from '../poseSampler';
import { createRowCodec, type RowCodec } from '../rowCodec';
import { createReadingPace, type ReadingPace } from './readingPace';

export type WireCodec = Pick<typeof OrvaneRiVoWire, 'createEncoder' | 'pack'>;

/** A packet for one player, ready for his line. */
export interface PacketMessage {
  type: 'packet';
  player: string;
  /** From 1, over all players. */
  id: number;
  /** The bytes are a battle pack, and else text. */
  binary: boolean;
  data: ArrayBuffer;
  /** The host's own page gets its frames as they are. */
  localFrame?: true;
}

export type SendFault = 'slow-peer-snapshot-required' | 'transport-unavailable';

export interface TransportOptions {
  wire: WireCodec;
  losslessRows: boolean;
  sparsePoses: boolean;
  /** Whose page stands beside the battle; null when all are far away. */
  localPlayer: string | null;
  post(message: PacketMessage): void;
}

/** The lines to all players: what each has got, and what is still on its way to him. */
export interface SeatTransport {
  /** Answers why the player has to be given up. */
  send(player: string, packet: BattlePacket): SendFault | null;
  /** A line has taken the packet. */
  delivered(id: number): void;
  /** So much is on its way to him that he should get no more frames until it is there. */
  isBehind(player: string): boolean;
  /** If he comes back, his packets are coded as if they were the first. */
  forget(player: string): void;
  clear(): void;
}

interface Line {
  encoder: FrameEncoder;
  rows: RowCodec;
  poses: PoseSampler;
  /** Bytes and packets on their way. */
  undelivered: number;
  packets: number;
  pace: ReadingPace;
}

/** The page of the host gives a player up at four times as many bytes, and when a packet has waited for ten seconds. */
const MOST_BYTES = 512 * 1024;
const MOST_PACKETS = 3;
/** Shared out among all players: a page that has stood still reports everything at once, and it gives up at 128. */
const MOST_TOGETHER = 12;

export function createTransport(options: TransportOptions): SeatTransport {
  const { wire, losslessRows, sparsePoses, localPlayer, post } = options;
  const lines = new Map<string, Line>();
  const pending = new Map<number, { player: string; size: number }>();
  let lastId = 0;

  const lineOf = (player: string) => {
    let line = lines.get(player);
    if (!line) {
      const coding = { encoder: wire.createEncoder(), rows: createRowCodec(), poses: createPoseSampler() };
      line = { ...coding, undelivered: 0, packets: 0, pace: createReadingPace() };
      lines.set(player, line);
    }
    return line;
  };
  const encode = (player: string, line: Line, packet: BattlePacket) => {
    let sent = packet;
    if (sparsePoses && localPlayer !== null && player !== localPlayer) sent = line.poses.process(sent);
    if (losslessRows) sent = line.rows.process(sent);
    return line.encoder.encode(sent);
  };
  return {
    send(player, packet) {
      const line = lineOf(player);
      const isLocal = player === localPlayer && packet.type === 'battle.frame';
      const value = isLocal ? packet : encode(player, line, packet);
      const isFrame = value.type === 'battle.frame' || value.type === 'battle.compact';
      const packed = isFrame ? wire.pack(value as BattleFrame) : JSON.stringify(value);
      const binary = typeof packed !== 'string';
      const data = exactBuffer(binary ? packed : new TextEncoder().encode(packed));
      if (line.undelivered + data.byteLength > MAX_STATE) return 'slow-peer-snapshot-required';
      const id = ++lastId;
      pending.set(id, { player, size: data.byteLength });
      line.undelivered += data.byteLength;
      line.packets++;
      line.pace.sent(packet.type, data.byteLength);
      try {
        post({ type: 'packet', player, id, binary, data, ...(isLocal && { localFrame: true }) });
      } catch {
        return 'transport-unavailable';
      }
      return null;
    },
    delivered(id) {
      const packet = pending.get(id);
      const line = packet && lines.get(packet.player);
      if (line) {
        line.undelivered -= packet.size;
        line.packets--;
      }
      pending.delete(id);
    },
    isBehind(player) {
      const line = lines.get(player);
      if (!line) return false;
      const { undelivered, packets, pace } = line;
      const isFull = undelivered > MOST_BYTES || packets > Math.min(MOST_PACKETS, MOST_TOGETHER / lines.size);
      // What the host's own page has taken is known at once.
      return isFull || (player !== localPlayer && pace.isBehind());
    },
    forget(player) {
      lines.delete(player);
      for (const [id, packet] of pending) if (packet.player === player) pending.delete(id);
    },
    clear() {
      lines.clear();
      pending.clear();
    },
  };
}

/** The whole buffer changes threads, so it must hold nothing else. */
function exactBuffer(bytes: Uint8Array<ArrayBuffer>): ArrayBuffer {
  return bytes.byteLength === bytes.buffer.byteLength ? bytes.buffer : bytes.slice().buffer;
}
