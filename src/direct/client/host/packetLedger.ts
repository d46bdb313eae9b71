import { MAX_STATE } from '../../directRules';

/** What the battle has written and the page hasn't handed on, and which deliveries the battle hasn't confirmed. */
export interface PacketLedger {
  /** Throws when a player has more on his way than he can take. */
  add(packet: number, player: string, size: number): void;
  /** False: it has left already, or never came. */
  deliver(packet: number): boolean;
  /** The battle is told under this request that a packet has left. */
  report(request: number): void;
  /** Whether the battle's answer was about such a request. */
  confirm(request: unknown): boolean;
  /** Whether all packets up to this one have left. */
  hasLeft(packet: number): boolean;
  /** ms; when the first of them has taken too long. */
  expires(): number;
  counts(): { packets: number; bytes: number; reports: number };
  clear(): void;
}

interface Waiting {
  player: string;
  size: number;
  expires: number;
}

const MOST_PACKETS = 64;
const MOST_REPORTS = 128;

export function createLedger(now: () => number, patience: number): PacketLedger {
  // Numbers only grow, so the first entry of each is the oldest.
  const packets = new Map<number, Waiting>();
  const reports = new Map<unknown, number>();

  const loadOf = (isCounted: (one: Waiting) => boolean) => {
    const load = { count: 0, bytes: 0 };
    for (const one of packets.values()) {
      if (!isCounted(one)) continue;
      load.count++;
      load.bytes += one.size;
    }
    return load;
  };
  return {
    add(packet, player, size) {
      const { count, bytes } = loadOf((one) => one.player === player);
      if (bytes + size > MAX_STATE || count >= MOST_PACKETS || reports.size >= MOST_REPORTS)
        throw new Error('Direct authority output backlog');
      packets.set(packet, { player, size, expires: now() + patience });
    },
    deliver: (packet) => packets.delete(packet),
    report: (request) => void reports.set(request, now() + patience),
    confirm: (request) => reports.delete(request),
    hasLeft(packet) {
      const [oldest] = packets.keys();
      return oldest === undefined || oldest > packet;
    },
    expires() {
      const [packet] = packets.values();
      const [report] = reports.values();
      return Math.min(packet?.expires ?? Infinity, report ?? Infinity);
    },
    counts() {
      const { count, bytes } = loadOf(() => true);
      return { packets: count, bytes, reports: reports.size };
    },
    clear() {
      packets.clear();
      reports.clear();
    },
  };
}
