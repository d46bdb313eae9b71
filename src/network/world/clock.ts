/** Time as connections know it: the page's own, or one that a test moves. */
export interface Clock {
  /** ms. */
  now(): number;
  after(delay: number, run: () => void): Alarm;
  every(interval: number, run: () => void): Alarm;
}

export interface Alarm {
  stop(): void;
}

export const pageClock: Clock = {
  now: () => performance.now(),
  after(delay, run) {
    const timer = setTimeout(run, delay);
    return { stop: () => clearTimeout(timer) };
  },
  every(interval, run) {
    const timer = setInterval(run, interval);
    return { stop: () => clearInterval(timer) };
  },
};
