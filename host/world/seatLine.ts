import type { WebSocket } from 'ws';
import { createPoseSampler } from '../../src/direct/poseSampler';
import { pack } from '../../src/network/wire/battlePack';
import type { BattlePacket, RoomWelcome } from '../../src/network/wire/battlePackets';
import { COMPACT_PROTOCOL } from '../../src/network/wire/compactFrame';
import { createEncoder } from '../../src/network/wire/frameEncoder';
import { createFrameRounding } from '../../src/network/wire/frameRounding';
import { isBehind, tell } from '../socketLines';

export type WorldPacket = BattlePacket | RoomWelcome;

/** The way to one page. */
export interface SeatLine {
  send(packet: WorldPacket): void;
  /** Until the page has caught up it gets no more frames. */
  isBehind(): boolean;
  /** The page hears why, and that the line is closed. */
  close(code: number, reason: string): void;
}

/** ms in which a page hears that its line is closed. */
const FAREWELL = 5000;

/** A page that reads them gets frames as differences and bytes, in which actors move every other time. */
export function openLine(socket: WebSocket): SeatLine {
  const write = socket.protocol === COMPACT_PROTOCOL ? compactWriter() : JSON.stringify;
  return {
    send(packet) {
      tell(socket, write(packet));
    },
    isBehind: () => isBehind(socket),
    close(code, reason) {
      socket.close(code, reason);
      // One that reads nothing doesn't hear it either.
      setTimeout(() => socket.terminate(), FAREWELL).unref();
    },
  };
}

function compactWriter(): (packet: WorldPacket) => string | Uint8Array {
  const rounding = createFrameRounding();
  const poses = createPoseSampler();
  const encoder = createEncoder();
  return (packet) => {
    if (packet.type === 'room.welcome') return JSON.stringify(packet);
    const coded = encoder.encode(poses.process(rounding.process(packet)));
    const isFrame = coded.type === 'battle.frame' || coded.type === 'battle.compact';
    return isFrame ? pack(coded) : JSON.stringify(coded);
  };
}
