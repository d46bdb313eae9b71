import type { Alarm, Clock } from '../clock';

interface Ring {
  at: number;
  interval: number | null;
  run(): void;
}

/** A clock that stands still until it is moved. */
export function handClock(): Clock & { pass(ms: number): void } {
  const rings = new Set<Ring>();
  let now = 100_000;
  const ring = (delay: number, interval: number | null, run: () => void): Alarm => {
    const added = { at: now + delay, interval, run };
    rings.add(added);
    return { stop: () => rings.delete(added) };
  };
  return {
    now: () => now,
    after: (delay, run) => ring(delay, null, run),
    every: (interval, run) => ring(interval, interval, run),
    pass(ms) {
      const end = now + ms;
      for (;;) {
        const [next] = [...rings].sort((a, b) => a.at - b.at);
        if (!next || next.at > end) break;
        now = next.at;
        if (next.interval === null) rings.delete(next);
        else next.at += next.interval;
        next.run();
      }
      now = end;
    },
  };
}
