import { randomUUID } from 'node:crypto';
import { DEFAULTS, type RoomSettings } from '../../src/direct/roomSettings';
import type { FactionId } from '../../src/records/battleTypes';
import { SEATS } from '../../src/rules/roomSeats';
import { Refusal } from '../route';
import type { WorldServer } from '../world/worldServer';

/** Somebody who has come into the lobby. He always has a seat: at home, or in a room of others. */
export interface Resident {
  readonly id: string;
  name: string;
  faction: FactionId | 'random';
  factionIcon: string | null;
  /** Of his platform account's career. */
  rank?: number;
  readonly home: Room;
  room: Room;
  slot: number;
  watched: Room | null;
  /** ms of the hall's clock. */
  seenAt: number;
  /** The same when his page last looked for devices nearby: there he doesn't see who comes into his room here. */
  nearbyAt: number;
  /** His page has said that nobody looks at it. */
  away: boolean;
  /** His page has gone for good, and since then nobody has heard of him. */
  closed: boolean;
}

export interface Room {
  readonly id: string;
  readonly host: string;
  readonly createdAt: string;
  settings: RoomSettings;
  locked: boolean;
  lockedSlots: number[];
  /** Rises with settings and locks: whoever changes them must know the latest. */
  revision: number;
  /** The seed of the battle that its host fights alone, on his own page. */
  drill: number | null;
  /** ms of the hall's clock: when somebody last came into a running battle here. */
  newcomerAt: number;
}

/** By slot. */
export type Seats = readonly (Resident | null)[];

/** All who are in the lobby, and their rooms. */
export interface Hall {
  /** ms. */
  now(): number;
  readonly residents: ReadonlyMap<string, Resident>;
  readonly rooms: ReadonlyMap<string, Room>;
  /** Lets a player in, or notes that he is still here. */
  welcome(player: string): Resident;
  lookNearby(player: string): void;
  isOnline(resident: Resident): boolean;
  /** He has been away for so long that nobody waits for him. */
  isGone(resident: Resident): boolean;
  isFought(room: Room): boolean;
}

/** ms without a word from his page, or a line to the battle of his room. */
const AWAY = 20_000;
const GONE = 120_000;
/** ms between two looks at devices nearby, and some more. */
const NEARBY = 3000;
/** Players who have come only once: their pages keep no cookie, or were closed at once. */
const MOST_STRANGERS = 50;

export function createHall(
  world: Pick<WorldServer, 'isFought' | 'absence' | 'endDeserted'>,
  now = () => performance.now(),
): Hall {
  const residents = new Map<string, Resident>();
  const rooms = new Map<string, Room>();
  const strangers = new Set<Resident>();
  const isFought = (room: Room) => world.isFought(room.id);
  // A page in a battle doesn't ask the lobby for anything. On the world server its line tells that it is there.
  const silenceOf = ({ id, room, watched, seenAt }: Resident) =>
    Math.min(now() - seenAt, world.absence((watched ?? room).id, id));
  const isDrilling = ({ room, home, away }: Resident) => room === home && room.drill !== null && !away;
  const isSilent = (resident: Resident) => silenceOf(resident) > GONE;
  const isGone = (resident: Resident) =>
    isSilent(resident) && !isFought(resident.room) && !isDrilling(resident);
  const freeSeats = (asking: string) => {
    world.endDeserted((player) => {
      const resident = residents.get(player);
      // Whoever asks may be on his way back into the battle.
      return player !== asking && (!resident || (resident.closed && isSilent(resident)));
    });
    for (const resident of residents.values()) {
      if (resident.room !== resident.home && isGone(resident)) sitDownAtHome(hall, resident);
    }
  };
  const receive = (player: string): Resident => {
    const resident = newcomer(player);
    residents.set(player, resident);
    rooms.set(resident.home.id, resident.home);
    strangers.add(resident);
    const [first] = strangers;
    if (strangers.size > MOST_STRANGERS) forget(first);
    return resident;
  };
  /** Unless somebody needs his room, or he has a seat elsewhere. */
  const forget = (stranger: Resident) => {
    strangers.delete(stranger);
    const { id, home, room } = stranger;
    if (room !== home || seatsOf(hall, home).some((seat) => seat && seat !== stranger)) return;
    residents.delete(id);
    rooms.delete(home.id);
  };
  const hall: Hall = {
    now,
    residents,
    rooms,
    welcome(player) {
      freeSeats(player);
      const known = residents.get(player);
      if (known) strangers.delete(known);
      const resident = known ?? receive(player);
      resident.seenAt = now();
      resident.closed = false;
      return resident;
    },
    lookNearby(player) {
      const resident = residents.get(player);
      if (resident) resident.nearbyAt = now();
    },
    isOnline: (resident) =>
      now() - resident.nearbyAt > NEARBY && (silenceOf(resident) <= AWAY || isDrilling(resident)),
    isGone,
    isFought,
  };
  return hall;
}

function newcomer(id: string): Resident {
  const home: Room = {
    id: randomUUID(),
    host: id,
    createdAt: new Date().toISOString(),
    settings: { ...DEFAULTS },
    locked: false,
    lockedSlots: [],
    revision: 1,
    drill: null,
    newcomerAt: Number.NEGATIVE_INFINITY,
  };
  const name = `玩家${id.slice(0, 4).toUpperCase()}`;
  const appearance = { name, faction: 'random', factionIcon: null } as const;
  const presence = { seenAt: 0, nearbyAt: Number.NEGATIVE_INFINITY, away: false, closed: false };
  return { id, ...appearance, home, room: home, slot: 0, watched: null, ...presence };
}

/** Who sits in a room, by slot. */
export function seatsOf(hall: Hall, room: Room): Seats {
  return allSeats(hall).get(room) ?? [];
}

/** The same for all rooms at once. */
export function allSeats({ rooms, residents }: Hall): ReadonlyMap<Room, Seats> {
  const seats = new Map<Room, (Resident | null)[]>();
  for (const room of rooms.values()) seats.set(room, Array(SEATS).fill(null));
  for (const resident of residents.values()) {
    const places = seats.get(resident.room);
    if (places) places[resident.slot] = resident;
  }
  return seats;
}

/** There is always room for him: guests leave a seat free. */
export function sitDownAtHome(hall: Hall, resident: Resident): void {
  const slot = seatsOf(hall, resident.home).indexOf(null);
  resident.room = resident.home;
  resident.slot = slot;
}

export function findRoom(hall: Hall, id: string): Room {
  const room = hall.rooms.get(id);
  if (!room) throw new Refusal(404, '这个房间已不在了');
  return room;
}
