import { remember, TRANSIENT } from './compactFrame';
import { copy, type JsonRecord, put } from './jsonValues';
import { rebuild, recordOf } from './rebuildFrame';

/** One for each connection: compact frames build on what came before. */
export interface FrameDecoder {
  /** Throws at whatever doesn't fit; then the battle has to be fetched anew. */
  decode<Packet extends { type: string }>(packet: Packet): Packet;
  reset(): void;
}

export function createDecoder(): FrameDecoder {
  let last: JsonRecord | null = null;
  return {
    decode(packet) {
      const received = packet as unknown as JsonRecord;
      if (packet.type === 'battle.snapshot') last = null;
      if (packet.type === 'battle.frame') last = remember(received);
      if (packet.type !== 'battle.compact') return packet;
      const base = baseOf(received, last);
      // Whatever is refused from here on leaves a gap that only a whole frame closes.
      last = null;
      const frame = rebuild(base, received);
      last = frame;
      return delivered(frame) as typeof packet;
    },
    reset() {
      last = null;
    },
  };
}

function baseOf({ base, fields }: JsonRecord, last: JsonRecord | null): JsonRecord {
  if (!last || last.sequence !== base) throw new Error('Missing battle frame base');
  const set = recordOf(recordOf(fields).set);
  if (TRANSIENT.some((name) => set[name] === undefined)) throw new Error('Missing transient battle fields');
  return last;
}

/** The receiver may do with it as he likes: later frames build on the other copy. */
function delivered(frame: JsonRecord): JsonRecord {
  const own: JsonRecord = {};
  for (const [name, value] of Object.entries(frame)) put(own, name, isTransient(name) ? value : copy(value));
  return own;
}

function isTransient(name: string): boolean {
  return (TRANSIENT as readonly string[]).includes(name);
}
