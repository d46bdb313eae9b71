import type { Lobby } from '../lobby';
import { readState } from '../outside/readState';
import { request } from '../service/lobbyRequest';
import { render } from '../service/render';

/** Back to the player's own room. */
export async function goHome(lobby: Lobby): Promise<void> {
  lobby.voice.stop();
  const answer = await request(lobby, '/home', 'POST', {});
  lobby.options.onHome?.();
  lobby.openedRoom = '';
  lobby.selection.clear();
  lobby.cursor = '';
  render(lobby, readState(answer));
}

/** Into a battle that goes on, to the seat that the player has picked there. */
export async function joinRunningRoom(lobby: Lobby, room: string): Promise<void> {
  const slot = lobby.selection.get(room);
  if (slot === undefined) return;
  leaveTeam(lobby);
  const answer = await post(lobby, room, 'join', { slot });
  lobby.selection.clear();
  render(lobby, readState(answer));
}

export async function observeRoom(lobby: Lobby, room: string): Promise<void> {
  lobby.voice.stop();
  lobby.cursor = '';
  lobby.observedRoom = '';
  render(lobby, readState(await post(lobby, room, 'observe')));
}

export async function closeDrill(lobby: Lobby, room: string): Promise<void> {
  leaveTeam(lobby);
  const seed = lobby.state?.rooms.find(({ id }) => id === room)?.localSeed;
  render(lobby, readState(await post(lobby, room, 'close-drill')));
  if (typeof seed === 'number') lobby.options.onEndDrill?.({ room, seed });
}

/** Closes a seat of the player's room to others, or opens it again. */
export async function toggleLocks(lobby: Lobby, id: string, slot: number): Promise<void> {
  const room = lobby.state?.rooms.find((each) => each.id === id);
  if (!room) return;
  const { revision, locked } = room;
  const others = room.lockedSlots.filter((each) => each !== slot);
  const lockedSlots = others.length < room.lockedSlots.length ? others : [...others, slot];
  render(lobby, readState(await post(lobby, id, 'locks', { revision, locked, lockedSlots })));
}

/** Makes another player a friend, or follows him, or no longer. */
export async function relate(lobby: Lobby, target: string, action: string): Promise<void> {
  render(lobby, readState(await request(lobby, '/social', 'POST', { target, action })));
}

/** From here on the player is on another team, and may be brought to a battle again. */
export function leaveTeam(lobby: Lobby): void {
  lobby.voice.stop();
  lobby.cursor = '';
  lobby.openedRoom = '';
}

function post(lobby: Lobby, room: string, action: string, data: object = {}): Promise<unknown> {
  return request(lobby, `/rooms/${encodeURIComponent(room)}/${action}`, 'POST', data);
}
