/*
 * Turns an unknown answer of the lobby service into a complete `LobbyState`. `readState` hands
 * each part to a small reader, which takes the fields it knows, checks them and puts a plain value
 * where one does not fit. A broken part therefore costs only itself: a bad room or seat place
 * becomes null or drops out, and the rest stays. The result can be read again without changing, so
 * every fallback has to be a value that its own reader accepts.
 */
import { fieldsOf, isNumber, listOf } from '../../rules/outsideRecord';
import { isSlot, SEATS } from '../../rules/roomSeats';
import type {
  EffectiveSettings,
  JoinRequest,
  LobbyState,
  Relation,
  SeatPlace,
  WorldRoom,
} from '../lobbyTypes';
import { idOf, readMember, shortText, timeOf } from './members';

/**
 * Lists are cut to these lengths before their entries are read, so the work stays bounded however
 * long the answer is.
 */
const MOST_ROOMS = 200;
const MOST_PEOPLE = 500;
/** It goes back as part of an address. */
const LONGEST_CURSOR = 4000;
/** What the lobby has no text of its own for still fits on a card. */
const LONGEST_WORD = 12;
/**
 * Compared strictly as texts: the number 1970 is no era here and becomes the empty string.
 */
const ERAS = ['cross', '1970', '2030'] as const;

/** Makes a state of the lobby of whatever the service has answered; one that has been read already stays as it is. */
export function readState(value: unknown): LobbyState {
  const given = fieldsOf(value);
  const profile = fieldsOf(given.profile);
  return {
    player: idOf(given.player),
    rooms: readRooms(given.rooms),
    next: idOf(given.next, LONGEST_CURSOR),
    homeRoom: readRoom(given.homeRoom),
    ownRoom: readRoom(given.ownRoom),
    own: readPlace(given.own),
    observation: idOf(given.observation),
    followedRooms: readRooms(given.followedRooms),
    social: listOf(given.social).slice(0, MOST_PEOPLE).map(readRelation),
    requests: listOf(given.requests).slice(0, MOST_PEOPLE).map(readRequest),
    profile: { name: shortText(profile.name), faction: idOf(profile.faction) },
    policy: { locksEnabled: Boolean(fieldsOf(given.policy).locksEnabled) },
    canStart: Boolean(given.canStart),
    peerOnly: Boolean(given.peerOnly),
    pendingAdmission: Boolean(given.pendingAdmission),
  };
}

function readRooms(value: unknown): WorldRoom[] {
  // The cut comes before the sorting out, so entries without an id count towards the limit: of 200
  // entries with 5 unreadable ones 195 rooms remain, even if more follow.
  return listOf(value)
    .slice(0, MOST_ROOMS)
    .flatMap((room) => readRoom(room) ?? []);
}

/** Nothing for a room without an id: nobody could enter it. */
function readRoom(value: unknown): WorldRoom | null {
  const given = fieldsOf(value);
  const id = idOf(given.id);
  if (id === '') return null;
  // Read by index below, so the result has a place for each seat whatever the length: with two
  // entries given, slots 2 to 5 read undefined and become null, and surplus entries are never
  // looked at.
  const seats = listOf(given.seats);
  return {
    id,
    name: shortText(given.name),
    host: idOf(given.host),
    state: shortText(given.state, LONGEST_WORD),
    seats: Array.from({ length: SEATS }, (_, slot) => readMember(seats[slot])),
    settings: fieldsOf(given.settings),
    effective: readEffective(given.effective),
    locked: given.locked === true,
    lockedSlots: listOf(given.lockedSlots).filter(isSlot),
    localMode: given.localMode === true,
    localSeed: numberOf(given.localSeed),
    country: shortText(given.country) || 'unknown',
    createdAt: shortText(given.createdAt),
    revision: given.revision,
  };
}

/**
 * Missing or unreadable numbers become 0 and unknown eras become empty, so whoever uses the
 * settings need not check for null.
 */
function readEffective(value: unknown): EffectiveSettings {
  const given = fieldsOf(value);
  const eraOf = (era: unknown) => ERAS.find((known) => known === era) ?? '';
  return {
    artillery: numberOf(given.artillery) ?? 0,
    rocket: numberOf(given.rocket) ?? 0,
    scouts: numberOf(given.scouts) ?? 0,
    modernWaves: numberOf(given.modernWaves) ?? 0,
    ownEra: eraOf(given.ownEra),
    enemyEra: eraOf(given.enemyEra),
    mapId: shortText(given.mapId, LONGEST_WORD),
    persona: shortText(given.persona, LONGEST_WORD),
    aiSides: listOf(given.aiSides).slice(0, 2).map(Boolean),
  };
}

function readPlace(value: unknown): SeatPlace | null {
  const { room, slot } = fieldsOf(value);
  // Both halves or nothing. The slot goes through `isSlot` and not a test for truth, because 0 is
  // the first seat.
  return idOf(room) && isSlot(slot) ? { room: idOf(room), slot } : null;
}

function readRelation(value: unknown): Relation {
  const { player, target, friend_state, following, name } = fieldsOf(value);
  return {
    player: idOf(player),
    target: idOf(target),
    friend_state: idOf(friend_state),
    following: Boolean(following),
    name: shortText(name),
  };
}

function readRequest(value: unknown): JoinRequest {
  const { id, room, name, slot, expires_at } = fieldsOf(value);
  return {
    id: idOf(id),
    room: idOf(room),
    name: shortText(name),
    slot: isSlot(slot) ? slot : 0,
    expires_at: timeOf(expires_at),
  };
}

/**
 * Null keeps a missing number apart from a real 0, which matters for `localSeed`; `readEffective`
 * then turns null into 0 itself.
 */
function numberOf(value: unknown): number | null {
  return isNumber(value) ? value : null;
}
