/**
 * Fractions from 0 on, below 1, in the same order for the same seed: for pictures and sounds that are alike everywhere.
 * A battle draws from its own generator.
 */
export function seededRandom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}
