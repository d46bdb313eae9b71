import { normalizeSettings, type RoomSettings } from '../../direct/roomSettings';
import { fieldsOf, listOf } from '../../rules/outsideRecord';
import { isSlot, SEATS, SEATS_OF_A_SIDE } from '../../rules/roomSeats';
import type { DirectCard, Member } from '../lobbyTypes';
import { idOf, readMember, shortText } from './members';

/** Makes a card of a room on another device, whatever its host has sent. Nothing for one that nobody could join. */
export function cardRoom(value: unknown): DirectCard | null {
  const given = fieldsOf(value);
  const id = idOf(given.id);
  if (id === '') return null;
  const host = readMember(given.profile);
  const seats: (Member | null)[] = Array(SEATS).fill(null);
  const entries = Array.isArray(given.roster)
    ? given.roster
    : Array.isArray(given.seats)
      ? given.seats
      : null;
  const alone = host ? [{ ...fieldsOf(given.profile), team: 0, slot: 0 }] : [];
  const members = (entries ?? alone).slice(0, SEATS).flatMap((entry) => sitDown(seats, entry) ?? []);
  return {
    id,
    name: shortText(given.name),
    host,
    state: shortText(given.state),
    hostSide: given.hostSide !== false,
    localPlayer: idOf(given.localPlayer),
    seats,
    members: members.length,
    settings: readSettings(given.settings),
  };
}

export function cardRooms(values: unknown, most: number): DirectCard[] {
  const cards = new Map<string, DirectCard>();
  for (const value of listOf(values)) {
    const card = cards.size < most ? cardRoom(value) : null;
    if (card && !cards.has(card.id)) cards.set(card.id, card);
  }
  return [...cards.values()];
}

/** Whoever names no seat gets the first of his side. */
function sitDown(seats: (Member | null)[], entry: unknown): Member | null {
  const member = readMember(entry);
  const { slot, team } = fieldsOf(entry);
  const isFirst = slot === undefined || slot === null;
  const place = isFirst && (team === 0 || team === 1) ? SEATS_OF_A_SIDE * team : slot;
  if (member && isSlot(place) && !(isFirst && seats[place])) seats[place] = member;
  return member;
}

/** A room without settings is fought with the usual ones. */
function readSettings(value: unknown): RoomSettings | null {
  try {
    return normalizeSettings(value ?? {});
  } catch {
    return null;
  }
}
