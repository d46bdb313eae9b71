/*
 * Looks up a machine's colour by its faction, with one fixed colour for a missing or unlisted
 * faction.
 */
import { FUTURE_COLORS } from '../../battle/state/battleTables';
import type { Actor } from '../../records/battleTypes';

const COLORS: Readonly<Record<string, string>> = FUTURE_COLORS;

/** How a faction's machines of 2030 are painted. */
export function futureColor({ faction }: Pick<Actor, 'faction'>): string {
  // Asking for own keys keeps inherited names such as "constructor" from passing as factions.
  return faction != null && Object.hasOwn(COLORS, faction) ? COLORS[faction] : '#44d9e6';
}
