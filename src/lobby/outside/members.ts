import { ROOM_FACTIONS } from '../../direct/roomSettings';
import { cleanIcon } from '../../rules/loadout/cleanLoadout';
import { fieldsOf, isCount, isNumber } from '../../rules/outsideRecord';
import type { Member } from '../lobbyTypes';

const LONGEST_NAME = 40;
/** Characters that end lines, ring bells, or turn round what stands beside the text. */
const CONTROLS = /[\p{Cc}\u061c\u200e\u200f\u2028-\u202e\u2066-\u2069]/gu;

/** A short text that somebody else has written; empty for anything that is no text. */
export function shortText(value: unknown, most = LONGEST_NAME): string {
  if (typeof value !== 'string') return '';
  // What lies behind the end is not even looked at.
  return [...value.slice(0, 4 * most).replace(CONTROLS, ' ')].slice(0, most).join('');
}

/** An id that somebody else has chosen; a number counts as its text. */
export function idOf(value: unknown, most = 200): string {
  if (isNumber(value)) return String(value);
  return typeof value === 'string' && value.length <= most ? value : '';
}

/** A time as a number or a text, whichever the service writes. */
export function timeOf(value: unknown): number {
  return typeof value === 'number' || typeof value === 'string' ? new Date(value).getTime() : Number.NaN;
}

/** Who sits on a seat; nothing when nobody does. */
export function readMember(value: unknown): Member | null {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return null;
  const { player, name, faction, factionIcon, rank, online, warning } = fieldsOf(value);
  return {
    player: idOf(player),
    name: shortText(name),
    faction: ROOM_FACTIONS.find(({ id }) => id === faction)?.id ?? 'random',
    factionIcon: cleanIcon(factionIcon),
    rank: isCount(rank) ? rank : null,
    online: online !== false,
    warning: warning === true,
  };
}
