/**
 * FNV-1a over a text, as an unsigned 32-bit number. Zones, the smoke of shots and reactions to shelling draw
 * from it; it is not interchangeable with the mixed `noise` of the formations.
 */
export function plainHash(text: string, salt = 0): number {
  let hash = 2166136261 ^ salt;
  // By character, not by 16-bit unit: one outside that range counts by its first unit only.
  for (const character of text) hash = Math.imul(hash ^ character.charCodeAt(0), 16777619);
  return hash >>> 0;
}
