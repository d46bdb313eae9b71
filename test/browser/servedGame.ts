import type { Server } from 'node:http';
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll } from 'vitest';
import { listenLocally } from '../../host/listenLocally';
import { createPackageServer } from '../../host/packageServer';
import { launchChromium, PACKAGE } from './chromium';

export interface ServedGame {
  readonly browser: Browser;
  readonly port: number;
}

/** A browser and the local server with all its services, for the tests of one file. Read its fields in the tests. */
export function servedGame(launch: () => Promise<Browser> = launchChromium): ServedGame {
  const game = {} as { browser: Browser; port: number };
  let server: Server;
  beforeAll(async () => {
    game.browser = await launch();
    server = createPackageServer(PACKAGE);
    game.port = await listenLocally(server, 0);
  });
  afterAll(async () => {
    await game.browser?.close();
    server?.closeAllConnections();
    server?.close();
  });
  return game;
}
