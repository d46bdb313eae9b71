/*
 * Keeps the room of the battle and the spectator's mark in the page's query string, and reads them
 * back for the entry at page start. Writing and clearing both go through change, which leaves
 * other parameters in place.
 */
import { isRoomId } from './rememberedWorld';
import type { RoomAddress } from './worldSession';

/** Names the battle in the page's address, so that a reload leads back into it. */
export const roomAddress: RoomAddress = {
  write: (room, spectator) =>
    change((parameters) => {
      parameters.set('room', room);
      if (spectator) parameters.set('spectate', '1');
      else parameters.delete('spectate');
    }),
  clear: () =>
    change((parameters) => {
      parameters.delete('room');
      parameters.delete('spectate');
    }),
};

/** What the address asks for. */
export function askedRoom(): { room: string | null; spectator: boolean; lobby: boolean } {
  const parameters = new URLSearchParams(location.search);
  // A value that fails isRoomId counts as no room; the other two answers don't depend on it.
  const room = parameters.get('room');
  return {
    room: isRoomId(room) ? room : null,
    spectator: parameters.get('spectate') === '1',
    lobby: parameters.get('world') === '1',
  };
}

function change(edit: (parameters: URLSearchParams) => void): void {
  const address = new URL(location.href);
  edit(address.searchParams);
  // Replacing adds no step to the browser's history and loads nothing. The present state is passed
  // along, as it would be lost otherwise.
  if (address.href !== location.href) history.replaceState(history.state, '', address);
}
