/*
 * Keeps the latest messages of each room in memory and serves reading and writing at one address.
 * A page sends the last id it has and gets what came later. Each request passes through
 * hall.welcome first, so it also counts as a sign that the player is still here.
 */
import { fieldsOf } from '../../src/rules/outsideRecord';
import { type Call, jsonOf, Refusal, type Route } from '../route';
import type { Resident } from './hall';
import type { Lobby } from './lobby';

interface Message {
  /** One count for all rooms: a page shows an id only once. */
  id: number;
  name: string;
  text: string;
  created_at: string;
}

const LONGEST_TEXT = 240;
const KEPT = 80;

/** What players write to each other in their rooms. */
export function createChatRoute({ hall }: Lobby): Route {
  const rooms = new Map<string, Message[]>();
  let lastId = 0;

  const read = ({ query }: Call, player: Resident) => {
    const room = query.get('room') ?? '';
    // His page may ask once more after he has left.
    if (!isIn(player, room)) return { messages: [] };
    const after = Number(query.get('after'));
    // Without after the number is 0 and all kept messages are sent. The negated comparison does
    // the same for text that isn't a number, since comparing with NaN is false.
    return { messages: (rooms.get(room) ?? []).filter(({ id }) => !(id <= after)) };
  };
  const write = (call: Call, player: Resident) => {
    const { room, text } = fieldsOf(jsonOf(call));
    if (typeof room !== 'string' || !isIn(player, room)) throw new Refusal(403, '你不在这个房间');
    if (typeof text !== 'string' || text.trim() === '' || text.length > LONGEST_TEXT) throw new Refusal(400);
    const message = { id: ++lastId, name: player.name, text, created_at: new Date().toISOString() };
    // The 81st message pushes out the first.
    rooms.set(room, [...(rooms.get(room) ?? []), message].slice(-KEPT));
    return {};
  };
  return {
    methods: ['GET', 'POST'],
    limit: 4096,
    answer(call) {
      const player = hall.welcome(call.player.id);
      return { json: call.method === 'GET' ? read(call, player) : write(call, player) };
    },
  };
}

function isIn({ room, home, watched }: Resident, id: string): boolean {
  return [room, home, watched].some((place) => place?.id === id);
}
