import { fieldsOf } from '../../src/rules/loadout/outsideRecord';
import { type Call, jsonOf, Refusal, type Route } from '../route';

interface Message {
  /** One count for all rooms: a page shows an id only once. */
  id: number;
  name: string;
  text: string;
}

const LONGEST_TEXT = 240;
const KEPT = 80;

/** What players write to each other in their rooms. `nameIn`: a player's name in a room, nothing if he isn't there. */
export function createChatRoute(nameIn: (room: string, player: string) => string | undefined): Route {
  const rooms = new Map<string, Message[]>();
  let lastId = 0;

  const read = ({ query, player }: Call) => {
    const room = query.get('room') ?? '';
    if (nameIn(room, player.id) === undefined) throw new Refusal(403, '你不在这个房间');
    const after = Number(query.get('after'));
    return { messages: (rooms.get(room) ?? []).filter(({ id }) => !(id <= after)) };
  };
  const write = (call: Call) => {
    const { room, text } = fieldsOf(jsonOf(call));
    const name = typeof room === 'string' ? nameIn(room, call.player.id) : undefined;
    if (typeof room !== 'string' || name === undefined) throw new Refusal(403, '你不在这个房间');
    if (typeof text !== 'string' || text.trim() === '' || text.length > LONGEST_TEXT) throw new Refusal(400);
    const message = { id: ++lastId, name, text };
    rooms.set(room, [...(rooms.get(room) ?? []), message].slice(-KEPT));
    return {};
  };
  return {
    methods: ['GET', 'POST'],
    limit: 4096,
    answer: (call) => ({ json: call.method === 'GET' ? read(call) : write(call) }),
  };
}
