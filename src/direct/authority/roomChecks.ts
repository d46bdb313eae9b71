/*
 * Turns a room of unknown shape into the id, seed, settings and roster of a battle, or throws. The
 * identity comes first, then random factions are settled on a clone of the roster, and the seats
 * are judged last, because isFaction knows only the listed factions and would refuse 'random'.
 */
import type { FactionId, RosterMember } from '../../records/battleTypes';
import { SEATS, SEATS_OF_A_SIDE } from '../../rules/roomSeats';
import type { DirectRoom } from '../directRoom';
import { type DirectRules, isDirectId } from '../directRules';
import { normalizeSettings, ROOM_FACTIONS, type RoomSettings } from '../roomSettings';

/** A room that a battle can be made of. */
export interface CheckedRoom {
  id: string;
  seed: number;
  settings: RoomSettings;
  roster: RosterMember[];
}

type Outside = { [Field in keyof DirectRoom]?: unknown } | null | undefined;

const NAME_LENGTH = 40;

/** Refuses a room with its reason: it has come by way of other devices. */
export function checkRoom(room: Outside, { version, digest }: DirectRules): CheckedRoom {
  const { id, seed, roster } = room ?? {};
  const isOfThisBuild = isDirectId(id) && room?.version === version && room.digest === digest;
  const isFull = Array.isArray(roster) && roster.length >= 2 && roster.length <= SEATS;
  if (!isOfThisBuild || !Number.isSafeInteger(seed) || !isFull)
    throw new Error('Invalid direct room identity');
  const seats = structuredClone(roster).map((seat: unknown) => withFaction(seat, seed as number));
  if (!areSeats(seats)) throw new Error('Invalid direct seats');
  return { id, seed: seed as number, settings: normalizeSettings(room?.settings), roster: seats };
}

/** Whoever leaves his faction to chance gets the same one on every device. */
function withFaction(seat: unknown, seed: number): unknown {
  const { faction, slot } = (seat ?? {}) as { faction?: unknown; slot?: unknown };
  if (faction !== 'random') return seat;
  // The same seed and slot give the same number: seed 0 and slot 0 make 2654435761. Without the
  // unsigned shift a negative remainder could index nothing. A slot that is no number counts as 0
  // in the product, which leaves the seed alone.
  const mixed = (seed ^ Math.imul(Number(slot) + 1, 2654435761)) >>> 0;
  return { ...(seat as object), faction: ROOM_FACTIONS[mixed % ROOM_FACTIONS.length].id };
}

function areSeats(seats: unknown[]): seats is RosterMember[] {
  if (!seats.every(isSeat)) return false;
  const counts = [0, 1].map((team) => seats.filter((seat) => seat.team === team).length);
  // Neither side may be empty at the start, though changeRoster later lets one become so.
  const isEvenEnough = counts.every((count) => count >= 1 && count <= SEATS_OF_A_SIDE);
  // Two seats with the same player make the set smaller than the list.
  return isEvenEnough && new Set(seats.map(({ player }) => player)).size === seats.length;
}

function isSeat(value: unknown): value is RosterMember {
  const { player, team, name, faction } = (value ?? {}) as Record<string, unknown>;
  if (!isDirectId(player) || (team !== 0 && team !== 1)) return false;
  return typeof name === 'string' && name.length <= NAME_LENGTH && isFaction(faction);
}

function isFaction(value: unknown): value is FactionId {
  return ROOM_FACTIONS.some(({ id }) => id === value);
}
