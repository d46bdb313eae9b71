import type { Alarm, Clock } from '../../network/world/clock';

/** The timers of one connection by what they wait for. */
export interface NamedTimers {
  /** Runs in place of an earlier one of that name. */
  start(name: PropertyKey, delay: number, run: () => void): void;
  has(name: PropertyKey): boolean;
  stop(name: PropertyKey): void;
  stopAll(): void;
  count(): number;
}

export function createTimers(clock: Clock): NamedTimers {
  const running = new Map<PropertyKey, Alarm>();
  const stop = (name: PropertyKey) => {
    running.get(name)?.stop();
    running.delete(name);
  };
  return {
    start(name, delay, run) {
      stop(name);
      const alarm = clock.after(Math.max(0, delay), () => {
        running.delete(name);
        run();
      });
      running.set(name, alarm);
    },
    has: (name) => running.has(name),
    stop,
    stopAll() {
      for (const name of [...running.keys()]) stop(name);
    },
    count: () => running.size,
  };
}
