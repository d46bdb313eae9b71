/*
 * Joins the services into two maps by address, one for requests and one for connections that stay
 * open. The caller brings the tables and the lobby, so services share them. `findRoute` looks an
 * address up: an exact one first, else the longest above it that ends with a slash.
 */
import { createAccountRoute } from './account/accountRoute';
import type { KeptTables } from './keptTables';
import { launcherRoutes } from './launcher/launcherRoutes';
import { platformRoutes } from './launcher/platformRoutes';
import type { Lobby } from './lobby/lobby';
import { lobbyRoutes, lobbySockets } from './lobby/lobbyRoutes';
import { createLoginIntentRoute, type LoginIntents } from './loginIntentRoute';
import { createNearbyRoute } from './nearbyRoute';
import { createReplayRoute } from './replayRoute';
import type { Route, SocketRoute } from './route';
import { SOCKETS } from './world/tickets';

/** Every service of the local server by its address. */
export function createRoutes(tables: KeptTables, lobby: Lobby, build: string): ReadonlyMap<string, Route> {
  // Both the intent route and the launcher's routes get this same map: with one each, neither
  // would see the other's entries.
  const intents: LoginIntents = new Map();
  // Were an address listed twice, the later entry would replace the earlier one.
  return new Map<string, Route>([
    ['/api/terminal/replay', createReplayRoute()],
    ['/api/lobby/account', createAccountRoute(tables)],
    ...lobbyRoutes(tables, lobby),
    ['/api/nearby', createNearbyRoute(Date.now, lobby.hall.lookNearby)],
    ['/api/offline/account-intent', createLoginIntentRoute(intents)],
    ...launcherRoutes(tables, intents),
    ...platformRoutes(tables, build),
  ]);
}

/** The same for connections that stay open. */
export function createSocketRoutes(lobby: Lobby): ReadonlyMap<string, SocketRoute> {
  return new Map([[SOCKETS, lobby.world.connect], ...lobbySockets(lobby)]);
}
