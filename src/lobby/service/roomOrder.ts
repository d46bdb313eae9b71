import type { Latency } from '../lobby';
import type { WorldRoom } from '../lobbyTypes';

/** ms that a room must be faster before it goes ahead of another one. */
const FASTER = 50;

/** The order in which rooms are shown. It stays as it is while rooms change, and gives way to clear advantages only. */
export function stableRoomOrder(
  rooms: readonly Pick<WorldRoom, 'id' | 'createdAt'>[],
  previous: readonly string[],
  latencies: ReadonlyMap<string, Pick<Latency, 'ms'>>,
  recent: readonly string[] = [],
): string[] {
  const present = new Set(rooms.map(({ id }) => id));
  const kept = previous.filter((id) => present.has(id));
  const known = new Set(kept);
  const added = rooms.filter(({ id }) => !known.has(id)).sort((a, b) => timeOf(b) - timeOf(a));
  const order = [...kept, ...added.map(({ id }) => id)];

  const goesBefore = (id: string, before: string) => {
    const isRecent = recent.includes(id);
    if (isRecent !== recent.includes(before)) return isRecent;
    const [own, other] = [latencies.get(id)?.ms, latencies.get(before)?.ms];
    return own !== undefined && other !== undefined && other - own > FASTER;
  };
  for (let from = 1; from < order.length; from += 1) {
    for (let at = from; at > 0 && goesBefore(order[at], order[at - 1]); at -= 1) {
      [order[at - 1], order[at]] = [order[at], order[at - 1]];
    }
  }
  return order;
}

/** Unreadable times come last. */
function timeOf({ createdAt }: Pick<WorldRoom, 'createdAt'>): number {
  return Date.parse(createdAt) || 0;
}
