import type { RoomSettings } from '../direct/roomSettings';
import type { EraChoice } from '../records/battleTypes';

/** What the lobby service answers, checked. One page of its rooms. */
export type LobbyState = {
  /** The player's id in the lobby. */
  player: string;
  rooms: WorldRoom[];
  /** Where the next page begins; empty on the last one. */
  next: string;
  /** The room that the service keeps for the player. */
  homeRoom: WorldRoom | null;
  /** The room in which he sits. */
  ownRoom: WorldRoom | null;
  own: SeatPlace | null;
  /** The room that he watches, or empty. */
  observation: string;
  followedRooms: WorldRoom[];
  social: Relation[];
  requests: JoinRequest[];
  profile: { name: string; faction: string };
  policy: { locksEnabled: boolean };
  canStart: boolean;
  /** The service offers no rooms, only other devices. */
  peerOnly: boolean;
  /** Whoever had the seat before has to agree. */
  pendingAdmission: boolean;
};

export type SeatPlace = {
  room: string;
  /** 0 to 5; the left side has the first three. */
  slot: number;
};

export type WorldRoom = {
  id: string;
  name: string;
  host: string;
  /** "waiting", "drill", "playing" or "ended", as far as this page knows. */
  state: string;
  /** Six of them. */
  seats: (Member | null)[];
  /** As its host has chosen, which goes back to the service when he changes it. */
  settings: Readonly<Record<string, unknown>>;
  effective: EffectiveSettings;
  locked: boolean;
  lockedSlots: number[];
  /** The host's page computes the battle. */
  localMode: boolean;
  localSeed: number | null;
  country: string;
  createdAt: string;
  revision: unknown;
};

/** What the battle is fought with. */
export interface EffectiveSettings {
  artillery: number;
  rocket: number;
  scouts: number;
  modernWaves: number;
  ownEra: EraChoice | '';
  enemyEra: EraChoice | '';
  mapId: string;
  persona: string;
  /** Which sides are the computer's. */
  aiSides: boolean[];
}

/** Somebody on a seat, in a room of the service or on another device. */
export interface Member {
  player: string;
  name: string;
  /** One that this page knows, or "random". */
  faction: string;
  /** The address of a small picture. */
  factionIcon: string | null;
  rank: number | null;
  /** His page has been silent for a while. */
  online: boolean;
  /** He has left many battles before their end. */
  warning: boolean;
}

export interface Relation {
  player: string;
  target: string;
  friend_state: string;
  following: boolean;
  /** Of `player`. */
  name: string;
}

export interface JoinRequest {
  id: string;
  room: string;
  name: string;
  slot: number;
  /** ms since 1970; NaN when nobody could read it. */
  expires_at: number;
}

export interface ChatMessage {
  id: string;
  room: string;
  name: string;
  text: string;
  /** The same. */
  created_at: number;
}

/** The room of another device, or the player's own one. */
export interface DirectCard {
  id: string;
  /** Empty when its host has given it none. */
  name: string;
  host: Member | null;
  state: string;
  /** The player is not a guest there. */
  hostSide: boolean;
  localPlayer: string;
  seats: (Member | null)[];
  members: number;
  /** Nothing when they are invalid. */
  settings: RoomSettings | null;
}
