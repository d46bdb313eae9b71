/**
 * ms in which even a busy machine does what a test waits for. A wait ends as soon as its condition holds, so that only
 * a red test ever takes them.
 */
export const LONGEST_WAIT = 60_000;
