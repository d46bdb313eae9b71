import type { Server } from 'node:http';
import type { Browser } from 'playwright-core';
import { afterEach, beforeEach } from 'vitest';
import { listenLocally } from '../../host/listenLocally';
import { createPackageServer } from '../../host/packageServer';
import { PACKAGE, type TestBrowser, testBrowser } from './chromium';

export interface ServedGame extends TestBrowser {
  readonly port: number;
}

/**
 * A browser for the tests of one file, and for each of them a local server with all its services, which knows no player
 * of an earlier test. Read its fields in the tests.
 */
export function servedGame(launch?: () => Promise<Browser>): ServedGame {
  let server: Server;
  let port = 0;
  beforeEach(async () => {
    server = createPackageServer(PACKAGE);
    port = await listenLocally(server, 0);
  });
  afterEach(() => {
    server.closeAllConnections();
    server.close();
  });
  const opened = testBrowser(launch);
  return {
    get browser() {
      return opened.browser;
    },
    get port() {
      return port;
    },
  };
}
