import { createAccountRoute } from './account/accountRoute';
import type { KeptTables } from './keptTables';
import { createChatRoute } from './lobby/chatRoute';
import { createLoginIntentRoute, type LoginIntents } from './loginIntentRoute';
import { createReplayRoute } from './replayRoute';
import type { Route, SocketRoute } from './route';
import { createSessionRoute } from './sessionRoute';
import { SOCKETS } from './world/tickets';
import { createWorldRoute, ROOMS } from './world/worldRoute';
import type { WorldServer } from './world/worldServer';

/** Every service of the local server by its address. */
export function createRoutes(tables: KeptTables, world: WorldServer): ReadonlyMap<string, Route> {
  const intents: LoginIntents = new Map();
  return new Map<string, Route>([
    ['/api/terminal/replay', createReplayRoute()],
    ['/api/lobby/session', createSessionRoute(tables)],
    ['/api/lobby/account', createAccountRoute(tables)],
    ['/api/lobby/chat', createChatRoute(world.nameIn)],
    ['/api/lobby/presence', { methods: ['POST'], limit: 1024, answer: () => ({ json: {} }) }],
    [ROOMS, createWorldRoute(world)],
    ['/api/offline/account-intent', createLoginIntentRoute(intents)],
  ]);
}

/** The same for connections that stay open. */
export function createSocketRoutes(world: WorldServer): ReadonlyMap<string, SocketRoute> {
  return new Map([[SOCKETS, world.connect]]);
}
