import type { Packet } from '../../records/orderPackets';
import { BATTLE_PACK, pack, unpackBattle } from './battlePack';
import type { BattleFrame } from './battlePackets';
import { COMPACT_PROTOCOL, type CompactFrame } from './compactFrame';
import { magicOf, open } from './envelope';
import { forecastForm, packForecast, unpackForecast } from './forecastPack';
import { createDecoder } from './frameDecoder';
import { createEncoder, type FrameEncoder } from './frameEncoder';
import { copy } from './jsonValues';

/**
 * How battles and pages write to each other, as published. Callers may write to a frame again that they have sent. Our
 * own battles never do: they call the quick `createEncoder` and `pack` themselves.
 */
export const OrvaneRiVoWire = {
  protocol: COMPACT_PROTOCOL,
  createEncoder: createCopyingEncoder,
  createDecoder,
  pack: (packet: BattleFrame | CompactFrame) => pack(copy(packet) as typeof packet),
  unpack,
  packForecast,
};

function createCopyingEncoder(): FrameEncoder {
  const encoder = createEncoder();
  return {
    encode(packet) {
      if (packet.type !== 'battle.frame') return encoder.encode(packet);
      const own = copy(packet) as typeof packet;
      const sent = encoder.encode(own);
      return sent === own ? packet : sent;
    },
    reset: encoder.reset,
  };
}

/** The packet of a binary message. Throws at whatever is damaged. */
export function unpack(bytes: ArrayBuffer | Uint8Array): Packet {
  const cursor = open(bytes);
  const magic = magicOf(cursor);
  const form = magic === null ? null : forecastForm(magic);
  if (form) return unpackForecast(cursor, form);
  if (magic !== BATTLE_PACK) throw new Error('Invalid binary battle header');
  return unpackBattle(cursor);
}
