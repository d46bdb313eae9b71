import { listOf } from '../../rules/outsideRecord';
import type { Lobby } from '../lobby';

const KEY = 'orv.recentRooms';
const MOST = 30;

/** Puts a room ahead of those that the player has been to before. */
export function rememberRoom(lobby: Lobby, id: string): void {
  lobby.recentRooms = [id, ...lobby.recentRooms.filter((room) => room !== id)].slice(0, MOST);
  try {
    lobby.surroundings.storage.setItem(KEY, JSON.stringify(lobby.recentRooms));
  } catch {
    // They are remembered for as long as the page.
  }
}

export function readRecentRooms({ storage }: Lobby['surroundings']): string[] {
  try {
    const rooms = listOf(JSON.parse(storage.getItem(KEY) ?? '[]'));
    return rooms.filter((room) => typeof room === 'string').slice(0, MOST);
  } catch {
    return [];
  }
}
