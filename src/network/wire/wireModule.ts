import { BATTLE_PACK, pack, unpackBattle } from './battlePack';
import { COMPACT_PROTOCOL } from './compactFrame';
import { magicOf, open } from './envelope';
import { forecastForm, packForecast, unpackForecast } from './forecastPack';
import { createDecoder } from './frameDecoder';
import { createEncoder } from './frameEncoder';
import type { Packet } from './jsonValues';

/** How battles and pages write to each other, as published. */
export const OrvaneRiVoWire = {
  protocol: COMPACT_PROTOCOL,
  createEncoder,
  createDecoder,
  pack,
  unpack,
  packForecast,
};

/** The packet of a binary message. Throws at whatever is damaged. */
export function unpack(bytes: ArrayBuffer | Uint8Array): Packet {
  const cursor = open(bytes);
  const magic = magicOf(cursor);
  const form = magic === null ? null : forecastForm(magic);
  if (form) return unpackForecast(cursor, form);
  if (magic !== BATTLE_PACK) throw new Error('Invalid binary battle header');
  return unpackBattle(cursor);
}
