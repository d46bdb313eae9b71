// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

/** Empties all sprite caches and answers how many entries they held. */
export function clearSprites(): number {
  return 0;
}
