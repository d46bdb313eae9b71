import { type Call, Refusal, type Route } from '../route';
import type { WorldServer } from './worldServer';

export const ROOMS = '/api/lobby/rooms/';

const WISHES = new Map<string, (world: WorldServer, room: string, player: string) => unknown>([
  ['battle', (world, room, player) => world.ticket(room, player)],
  ['spectate', (world, room, player) => world.ticket(room, player, true)],
  ['rematch', (world, room, player) => world.rematch(room, player)],
]);

/** How a page gets into the battle of a room. */
export function createWorldRoute(world: WorldServer): Route {
  return {
    methods: ['POST'],
    limit: 1024,
    answer({ address, player }: Call) {
      const [room, wish = ''] = address.slice(ROOMS.length).split('/');
      const answer = WISHES.get(wish);
      if (!answer) throw new Refusal(404);
      return { json: answer(world, room, player.id) };
    },
  };
}
