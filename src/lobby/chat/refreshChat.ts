import { fieldsOf, listOf } from '../../rules/outsideRecord';
import { directOwnSelected } from '../direct/directVisibility';
import type { Lobby } from '../lobby';
import type { ChatMessage } from '../lobbyTypes';
import { idOf, shortText, timeOf } from '../outside/members';
import { request } from '../service/lobbyRequest';

const MOST_MESSAGES = 200;
const LONGEST_TEXT = 240;

/** Follows the rooms whose players the player may write with: the one he sits in, and his own. */
export function setChatRooms(lobby: Lobby, room: string | null, home: string | null): void {
  const rooms = [...new Set([room, home])].filter((id): id is string => Boolean(id));
  if (room === lobby.chatRoom && rooms.join() === lobby.chatRooms.join()) return;
  lobby.chatRoom = room;
  lobby.chatRooms = rooms;
  lobby.chatEpoch += 1;
  lobby.chatCursors.clear();
  lobby.display.forgetChat();
  if (room) void refreshChat(lobby);
}

/**
 * Fetches what is new. On a room of devices nothing is fetched, unless the player has just written something himself
 * (`own`) and waits to see it.
 */
export async function refreshChat(lobby: Lobby, own = false): Promise<void> {
  const { options, surroundings } = lobby;
  const isWanted = options.online && lobby.chatRoom && options.isVisible() && !surroundings.isHidden();
  if (!isWanted || lobby.disposed || lobby.chatLoading || (!own && directOwnSelected(lobby))) return;
  lobby.chatLoading = true;
  const epoch = lobby.chatEpoch;
  try {
    for (const room of lobby.chatRooms) {
      const after = lobby.chatCursors.get(room) ?? 0;
      const answer = await request(lobby, `/chat?room=${encodeURIComponent(room)}&after=${after}`);
      if (lobby.disposed || lobby.chatEpoch !== epoch) return;
      const messages = readMessages(answer, room);
      const latest = Math.max(after, ...messages.map(({ id }) => Number(id) || 0));
      lobby.chatCursors.set(room, latest);
      lobby.display.chat(messages);
    }
  } catch {
    // The next turn asks again.
  } finally {
    lobby.chatLoading = false;
  }
}

function readMessages(answer: unknown, room: string): ChatMessage[] {
  return listOf(fieldsOf(answer).messages)
    .slice(-MOST_MESSAGES)
    .map((message) => {
      const { id, name, text, created_at } = fieldsOf(message);
      const written = shortText(text, LONGEST_TEXT);
      return { id: idOf(id), room, name: shortText(name), text: written, created_at: timeOf(created_at) };
    });
}
