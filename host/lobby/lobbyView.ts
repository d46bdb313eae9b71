/*
 * Turns the state of the hall and the relations into the plain object a page receives. `lobbyView`
 * collects the seats of all rooms once and hands each room its own, both for drawing it and for
 * deciding whether somebody the player cares for is there. The same room may appear several times
 * in the answer, for instance as a listed room and as his own.
 */
import { SEATS_OF_A_SIDE } from '../../src/rules/roomSeats';
import { allSeats, type Hall, type Resident, type Room, type Seats } from './hall';
import type { Relation, Relations } from './relations';

const MOST_ROOMS = 100;
const COUNTRY = 'CN';

/** All that the page of one player gets to know of the lobby. */
export function lobbyView(hall: Hall, relations: Relations, player: Resident): object {
  const { id, name, faction, home, room, slot, watched } = player;
  const social = relations.of(id);
  // Rooms of hosts who are missing or gone are not offered, but `homeRoom` and `ownRoom` do not
  // depend on this list.
  const listed = [...hall.rooms.values()].filter((each) => {
    const host = hall.residents.get(each.host);
    return host && !hall.isGone(host);
  });
  const seats = allSeats(hall);
  const view = (each: Room) => roomView(hall, each, seats.get(each) ?? []);
  const followed = listed.filter((each) => isNear(social, player, each, seats.get(each) ?? []));
  // The cut keeps the end of the list and then turns it round: of 130 rooms, the last 100 are
  // sent, the last one first. `followedRooms` is not cut.
  return {
    player: id,
    profile: { name, faction },
    rooms: listed.slice(-MOST_ROOMS).reverse().map(view),
    followedRooms: followed.map(view),
    next: '',
    homeRoom: view(home),
    ownRoom: view(room),
    own: { room: room.id, slot },
    observation: watched?.id ?? null,
    social: social.map((relation) => ({
      ...relation,
      name: hall.residents.get(relation.player)?.name ?? '',
    })),
    requests: [],
    policy: { locksEnabled: true },
    canStart: room === home && !watched,
    peerOnly: false,
    pendingAdmission: false,
  };
}

/** Whether somebody sits there whom the player follows, or who is his friend. */
function isNear(social: readonly Relation[], player: Resident, room: Room, seats: Seats): boolean {
  // `social` holds both directions, so records held by others are left out: being followed by
  // somebody does not bring his room here.
  const near = social.filter((relation) => {
    return relation.player === player.id && (relation.following || relation.friend_state === 'accepted');
  });
  // The host counts even when he sits elsewhere. Empty seats become undefined, which equals no
  // target.
  const present = [room.host, ...seats.map((seat) => seat?.id)];
  return near.some(({ target }) => present.includes(target));
}

function roomView(hall: Hall, room: Room, seats: Seats): object {
  const { id, host, createdAt, settings, locked, lockedSlots, revision, drill } = room;
  // A side is left to the AI when nobody sits there; one player is enough to make it false. For an
  // empty list of seats both come out true.
  const aiSides = [seats.slice(0, SEATS_OF_A_SIDE), seats.slice(SEATS_OF_A_SIDE)].map((side) =>
    side.every((seat) => !seat),
  );
  return {
    id,
    name: `${hall.residents.get(host)?.name ?? ''}的房间`,
    host,
    createdAt,
    state: stateOf(hall, room),
    seats: seats.map((seat, slot) => seat && seatView(hall, seat, slot)),
    settings,
    effective: { ...settings, aiSides },
    locked,
    lockedSlots,
    revision,
    country: COUNTRY,
    localMode: drill !== null,
    ...(drill !== null && { localSeed: drill }),
  };
}

function stateOf(hall: Hall, room: Room): string {
  // Checked first, so a drill shows as such without asking whether the room is fought.
  if (room.drill !== null) return 'drill';
  return hall.isFought(room) ? 'playing' : 'waiting';
}

function seatView(hall: Hall, resident: Resident, slot: number): object {
  const { id, name, faction, factionIcon, rank } = resident;
  return { player: id, slot, name, faction, factionIcon, rank, online: hall.isOnline(resident) };
}
