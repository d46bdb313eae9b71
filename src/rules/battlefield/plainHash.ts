/**
 * FNV-1a over a text, as an unsigned 32-bit number. Zones and the smoke of shots draw from it; it is not
 * interchangeable with the mixed `noise` of the formations.
 */
export function plainHash(text: string): number {
  let hash = 2166136261;
  // By character, not by 16-bit unit: one outside that range counts by its first unit only.
  for (const character of text) hash = Math.imul(hash ^ character.charCodeAt(0), 16777619);
  return hash >>> 0;
}
