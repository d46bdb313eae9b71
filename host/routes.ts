import { createAccountRoute } from './account/accountRoute';
import type { KeptTables } from './keptTables';
import { createLoginIntentRoute, type LoginIntents } from './loginIntentRoute';
import { createReplayRoute } from './replayRoute';
import type { Route } from './route';
import { createSessionRoute } from './sessionRoute';

/** Every service of the local server by its address. */
export function createRoutes(tables: KeptTables): ReadonlyMap<string, Route> {
  const intents: LoginIntents = new Map();
  return new Map([
    ['/api/terminal/replay', createReplayRoute()],
    ['/api/lobby/session', createSessionRoute(tables)],
    ['/api/lobby/account', createAccountRoute(tables)],
    ['/api/offline/account-intent', createLoginIntentRoute(intents)],
  ]);
}
