/** The one clock from outside the battle: it only limits how long a step may plan routes. */
export const planningClock = {
  now: (): number => (globalThis as unknown as { performance: { now(): number } }).performance.now(),
};
