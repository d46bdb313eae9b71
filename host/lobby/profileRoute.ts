/*
 * Takes over name, faction and icon as far as a request or the session gives them, and cleans each
 * before it reaches the resident.
 */
import { NAME_LENGTH } from '../../src/battle/match/matchResult';
import { ROOM_FACTIONS } from '../../src/direct/roomSettings';
import { cleanIcon } from '../../src/rules/loadout/cleanLoadout';
import { fieldsOf } from '../../src/rules/outsideRecord';
import { jsonOf, type Route } from '../route';
import type { Resident } from './hall';
import type { Lobby } from './lobby';

/** How the player wants to be seen by others. */
export function createProfileRoute({ hall }: Lobby): Route {
  return {
    methods: ['PUT'],
    limit: 8 * 1024,
    answer(call) {
      takeProfile(hall.welcome(call.player.id), fieldsOf(jsonOf(call)));
      return { json: {} };
    },
  };
}

export function takeProfile(player: Resident, given: Readonly<Record<string, unknown>>): void {
  // Spreading splits by code points, so the cut does not halve a surrogate pair. An empty result
  // keeps the old name.
  const name = typeof given.name === 'string' ? [...given.name.trim()].slice(0, NAME_LENGTH).join('') : '';
  if (name) player.name = name;
  // A missing key changes nothing, while an unknown faction becomes random.
  if ('faction' in given)
    player.faction = ROOM_FACTIONS.find(({ id }) => id === given.faction)?.id ?? 'random';
  if ('factionIcon' in given) player.factionIcon = cleanIcon(given.factionIcon);
}
