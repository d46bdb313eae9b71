import type { FactionId, PersonalProfile, RosterMember, Team } from '../records/battleTypes';
import type { RoomSettings } from './roomSettings';

/** A seat as players agree on it; his profile travels along. */
export interface RoomSeat extends Omit<RosterMember, 'faction'> {
  player: string;
  team: Team;
  name: string;
  faction: FactionId | 'random';
  /** 0 to 5. */
  slot: number;
}

/** Devices that play together, and what they are about to play. */
export interface DirectRoom {
  id: string;
  version: string;
  digest: string;
  seed: number;
  settings: Partial<RoomSettings>;
  /** The host's own seat first. */
  roster: RoomSeat[];
}

/** What a player's forces look like from the start. */
export type PersonalAppearance = Pick<PersonalProfile, 'paint' | 'roster' | 'factionIcon'>;

/** With it the same devices, and no others, can go on with a battle later. */
export interface SaveHeader {
  room: DirectRoom;
  /** The key of the host's seat, and those of the guests by player. */
  host: string;
  keys: Record<string, string>;
}
