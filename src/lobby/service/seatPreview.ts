/*
 * Works out the lobby's next look by moving the player's seat entry between copies of the rooms;
 * the state that was given isn't changed. Without an own room, a seat or an intent it comes back
 * as it is.
 */
import type { LobbyState, Member, SeatPlace, WorldRoom } from '../lobbyTypes';

/** How the lobby looks once the player has the seat that he asked for. */
export function previewSeatMove(state: LobbyState, intent: SeatPlace | null): LobbyState;
export function previewSeatMove(state: LobbyState | null, intent: SeatPlace | null): LobbyState | null;
export function previewSeatMove(state: LobbyState | null, intent: SeatPlace | null): LobbyState | null {
  const seat = state?.ownRoom?.seats.find((member) => member?.player === state.player);
  if (!state?.ownRoom || !state.own || !intent || !seat) return state;
  const moved = new Map<string, WorldRoom>();
  const move = (room: WorldRoom) => {
    // The same room can stand in `rooms`, `homeRoom` and `ownRoom`: by its id, all of them get one
    // result.
    const known = moved.get(room.id) ?? moveIn(room, state.player, seat, intent);
    moved.set(room.id, known);
    return known;
  };
  const rooms = state.rooms.map(move);
  const ownRoom = move(state.ownRoom);
  return {
    ...state,
    rooms,
    homeRoom: state.homeRoom && move(state.homeRoom),
    ownRoom: moved.get(intent.room) ?? ownRoom,
    own: { ...state.own, ...intent },
  };
}

function moveIn(room: WorldRoom, player: string, seat: Member, { room: target, slot }: SeatPlace): WorldRoom {
  // His old seat is emptied first, so that asking for the slot he already has doesn't count as
  // taken.
  const seats = room.seats.map((member) => (member?.player === player ? null : member));
  if (room.id === target) {
    // Somebody was quicker, as the service will say.
    if (seats[slot]) return room;
    seats[slot] = seat;
  }
  return { ...room, seats };
}
