const OFFSET_BASIS = 2166136261;
const PRIME = 16777619;

/**
 * A stable value in [0, 1) for an id: jitter, reload phase, pace, patrol turns. Each purpose has a salt of
 * its own, so that the values of one actor don't move together.
 */
export function noise(id: string, salt = 0): number {
  let h = OFFSET_BASIS ^ salt;
  for (let i = 0; i < id.length; i++) {
    const unit = id.charCodeAt(i);
    h = Math.imul(h ^ unit, PRIME);
    // A character outside the basic plane counts once, with its first unit.
    if ((unit & 0xfc00) === 0xd800 && (id.charCodeAt(i + 1) & 0xfc00) === 0xdc00) i++;
  }
  h ^= h >>> 16;
  h = Math.imul(h, 2246822507);
  h ^= h >>> 13;
  return (h >>> 0) / 4294967296;
}
