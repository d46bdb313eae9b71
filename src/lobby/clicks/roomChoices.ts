import type { Lobby } from '../lobby';
import { drainSeat } from '../service/lobbyActions';
import { leaveTeam } from './roomActions';
import { measure, repaint } from './roomLatency';

/** Shows only the rooms of one country, or "all". */
export function chooseCountry(lobby: Lobby, country: string): void {
  lobby.country = country;
  repaint(lobby);
}

/** Takes a free seat where that is possible at once; elsewhere the player picks it for later. */
export function chooseSeat(lobby: Lobby, id: string, slot: number): void {
  const { state, selection } = lobby;
  const room = state?.rooms.find((each) => each.id === id);
  if (!room) return;
  selection.clear();
  selection.set(id, slot);
  const isOpen = room.state === 'waiting' || (room.localMode && room.host === state?.player);
  if (!isOpen || room.seats[slot]) {
    repaint(lobby);
    void measure(lobby, id);
    return;
  }
  leaveTeam(lobby);
  lobby.seatIntent = { room: id, slot };
  lobby.seatPending = lobby.seatIntent;
  repaint(lobby);
  void drainSeat(lobby);
}
