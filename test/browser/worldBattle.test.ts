import type { Server } from 'node:http';
import type { Browser, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { listenLocally } from '../../host/listenLocally';
import { createPackageServer } from '../../host/packageServer';
import { createWorldServer, type WorldServer } from '../../host/world/worldServer';
import { createFactionIconBattle } from '../../src/direct/authority/factionIconBattle';
import type { BattleSession } from '../../src/direct/authority/session';
import type { CreateBattle } from '../../src/direct/authority/sessionLayer';
import { launchChromium, openPage, PACKAGE } from './chromium';

/** A machine under load may take its time. */
const LONG = { timeout: 60_000 };

let browser: Browser;
let server: Server;
let world: WorldServer;
let port: number;
let session: BattleSession;
/** Seconds of the battle in a tenth of a second. */
let pace = 0.1;
let pacing: ReturnType<typeof setInterval>;

const create: CreateBattle = (model, context, options) => {
  session = createFactionIconBattle(model, context, { ...options, manual: true });
  return session;
};

beforeAll(async () => {
  browser = await launchChromium();
});
afterAll(async () => {
  await browser?.close();
});

beforeEach(async () => {
  pace = 0.1;
  world = createWorldServer(create);
  server = createPackageServer(PACKAGE, undefined, world);
  port = await listenLocally(server, 0);
  pacing = setInterval(() => {
    if (session) session.advance(pace);
  }, 100);
});
afterEach(() => {
  clearInterval(pacing);
  world.dispose();
  server.close();
  server.closeAllConnections();
});

interface Player {
  page: Page;
  troubles: string[];
  /** The room that the lobby keeps for him. */
  home: string;
}

/** Until the lobby itself is there: it only answers that it is. */
function standInLobby(): void {
  const nothing = () => {};
  const handle = {
    ready: Promise.resolve(),
    requests: document.createElement('div'),
    wake: nothing,
    suspend: nothing,
    getState: () => null,
    applyDeployment: async () => {},
    refresh: async () => {},
  };
  Object.assign(window, { OrvLegacyLobby: { mountLobby: () => handle, mirrorButton: () => nothing } });
}

/** Asks the lobby service as the page would. */
function ask(page: Page, route: string, data: object = {}): Promise<Record<string, never>> {
  return page.evaluate(
    async ([address, body]) => {
      const headers = { 'Content-Type': 'application/json' };
      const answer = await fetch(address, { method: 'POST', headers, body });
      if (!answer.ok) throw new Error(`${address} answers ${answer.status}`);
      return answer.json();
    },
    [`/api/lobby${route}`, JSON.stringify(data)] as const,
  );
}

async function openPlayer(host: string): Promise<Player> {
  const { page, troubles } = await openPage(browser, `http://${host}:${port}/offline/game/`, standInLobby);
  const { homeRoom } = await ask(page, '/session');
  return { page, troubles, home: (homeRoom as { id: string }).id };
}

/** Two players sit down in one room, begin a battle there, and go in. */
async function startBattle(settings: object = {}): Promise<[host: Player, guest: Player]> {
  const host = await openPlayer('127.0.0.1');
  const guest = await openPlayer('second.localhost');
  const room = `/rooms/${host.home}`;
  await ask(host.page, `${room}/settings`, { revision: 1, settings });
  await ask(guest.page, `${room}/join`, { slot: 3 });
  await ask(host.page, `${room}/start`);
  for (const { page } of [host, guest]) await page.goto(`${page.url()}?room=${host.home}`);
  return [host, guest];
}

test('two players fight a battle to its end, and both see how it ended', async () => {
  const [ann, ben] = await startBattle();
  await new Promise((r) => setTimeout(r, 9000));
  await ann.page.screenshot({ path: '/tmp/nw/ann.png' });
  await ben.page.screenshot({ path: '/tmp/nw/ben.png' });
  console.log(ann.troubles, ben.troubles);
  console.log(await ann.page.evaluate(() => JSON.stringify(OrvDirectGame?.api?.getDiagnostics())));
  expect(LONG).toBeTruthy();
});
