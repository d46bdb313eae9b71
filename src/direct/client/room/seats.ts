/*
 * Gives out the seats of a room and checks a roster that comes from outside. A host finds places
 * with freeSeats and fills them with sitDown; a guest passes what he received through readRoom,
 * which builds a new room from checked fields by the same sitDown. The team is derived from the
 * slot in both cases, so the two can't disagree.
 */
import { fieldsOf, isWhole } from '../../../rules/outsideRecord';
import { teamOfSlot } from '../../../rules/roomSeats';
import type { DirectRoom, RoomSeat } from '../../directRoom';
import type { DirectRules } from '../../directRules';
import { normalizeSettings } from '../../roomSettings';
import { isHexOfLength, toHex } from '../invitation/fields';
import { normalizePlayer, type PlayerProfile } from './playerProfile';

/** In which seats are offered: the first guest plays against the host. */
const SEAT_ORDER = [3, 0, 1, 4, 2, 5] as const;
const HIGHEST_SEED = 0xffff_ffff;

/**
 * Keeps the order of SEAT_ORDER: with the host alone on slot 0, the answer is 3, 1, 4, 2, 5.
 */
export function freeSeats({ roster }: DirectRoom): number[] {
  return SEAT_ORDER.filter((slot) => roster.every((seat) => seat.slot !== slot));
}

/**
 * The profile is spread first, so that player, slot and team win over fields of the same name in
 * it.
 */
export function sitDown(profile: PlayerProfile, player: string, slot: number): RoomSeat {
  return { ...profile, player, ...placeOf(slot) };
}

export function placeOf(slot: number): Pick<RoomSeat, 'slot' | 'team'> {
  return { slot, team: teamOfSlot(slot) };
}

export function isPlayerId(value: unknown): value is string {
  return isHexOfLength(value, 32);
}

/** For rooms, battles and players. */
export function newId(crypto: Crypto): string {
  // 16 bytes make the 32 hex digits that isPlayerId asks for.
  return toHex(crypto.getRandomValues(new Uint8Array(16)));
}

/** Checks a room that its host has sent, and keeps of it only what is known. `player`: the one who got it. */
export function readRoom(given: unknown, player: unknown, { version, digest }: DirectRules): DirectRoom {
  const { id, seed, roster, settings, ...room } = fieldsOf(given);
  const isOfBuild = isPlayerId(id) && room.version === version && room.digest === digest;
  if (!isOfBuild || !isWhole(seed, 0, HIGHEST_SEED) || !areSeats(roster))
    throw new Error('Invalid direct seats');
  // The first seat is the host's, so the reader must be found among the others.
  if (!roster.slice(1).some((seat) => seat.player === player)) throw new Error('Invalid direct seats');
  return {
    id,
    version,
    digest,
    seed,
    settings: normalizeSettings(settings),
    roster: roster.map((seat) => sitDown(normalizePlayer(seat), seat.player, seat.slot)),
  };
}

function areSeats(value: unknown): value is RoomSeat[] {
  if (!Array.isArray(value) || value.length < 2 || value.length > SEAT_ORDER.length) return false;
  const seats = value.map(fieldsOf);
  // Number(slot) is reached only when slot is one of the six numbers. Name and faction aren't
  // looked at here; normalizePlayer checks them in readRoom.
  const isSeat = ({ player, slot, team }: (typeof seats)[number]) =>
    isPlayerId(player) &&
    (SEAT_ORDER as readonly unknown[]).includes(slot) &&
    team === teamOfSlot(Number(slot));
  // A set drops duplicates: three seats with players a, b, b leave two names, and the roster is
  // refused.
  const areApart = (['player', 'slot'] as const).every(
    (name) => new Set(seats.map((seat) => seat[name])).size === seats.length,
  );
  return seats.every(isSeat) && areApart;
}
