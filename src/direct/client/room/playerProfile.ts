import type { FactionId } from '../../../records/battleTypes';
import { cleanIcon } from '../../../rules/loadout/cleanLoadout';
import { fieldsOf, isWhole } from '../../../rules/outsideRecord';
import { ROOM_FACTIONS } from '../../roomSettings';

/** How a player shows himself to the others of a room. */
export interface PlayerProfile {
  /** He has left too many battles before their end. */
  warning?: true;
  name: string;
  faction: FactionId | 'random';
  /** The address of a small picture, or empty. */
  factionIcon: string;
  rank?: number;
}

const LONGEST_NAME = 40;
const LONGEST_ICON = 4096;
const ICON = /^data:image\/(png|jpeg|webp);base64,[A-Za-z0-9+/]+=*$/;
const HIGHEST_RANK = 99;

/** Keeps of a profile what is known, and refuses what no page of ours sends. */
export function normalizePlayer(value: unknown): PlayerProfile {
  const { warning, name, faction, factionIcon, rank } = fieldsOf(value);
  const isNamed = typeof name === 'string' && name.trim() !== '' && name.length <= LONGEST_NAME;
  const isFaction = faction === 'random' || ROOM_FACTIONS.some(({ id }) => id === faction);
  if (!isNamed || !isFaction) throw new Error('Invalid direct player');
  return {
    ...(warning === true && { warning }),
    name: name.trim(),
    faction: faction as PlayerProfile['faction'],
    factionIcon: readIcon(factionIcon),
    ...(isWhole(rank, 0, HIGHEST_RANK) && { rank }),
  };
}

function readIcon(icon: unknown): string {
  if (icon === undefined || icon === null || icon === '') return '';
  if (typeof icon !== 'string' || icon.length > LONGEST_ICON || !ICON.test(icon))
    throw new Error('Invalid direct icon');
  // A few bytes may stand for a picture that fills the memory.
  return cleanIcon(icon) ?? '';
}
