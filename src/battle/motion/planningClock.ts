// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

/** The one clock from outside the battle: it only limits how long a step may plan routes. */
export const planningClock = {
  now: (): number => (globalThis as { performance?: { now(): number } }).performance?.now() ?? 0,
};
