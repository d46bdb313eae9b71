/*
 * Lets browser pages fight each other over a local server, while the test holds the clock of the
 * battle. The pages reach the server through `line`, which can be slowed, cut and mended. The
 * server makes its battles with `create`, which keeps the latest one in `session` and notes the
 * goals of its orders. A timer moves that battle on by `pace` seconds ten times a second. These
 * variables are shared by the whole file, so one battle is driven at a time, and `beforeEach` and
 * `afterEach` must reset them.
 */
import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page, Route } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { listenLocally } from '../../host/listenLocally';
import { createPackageServer } from '../../host/packageServer';
import { createWorldServer, type WorldServer } from '../../host/world/worldServer';
import { type CreateBattle, createBattle } from '../../src/direct/authority/battleSession';
import type { BattleSession } from '../../src/direct/authority/session';
import { LONGEST_WAIT } from '../longestWait.mjs';
import { type BadLine, openBadLine } from './badLine';
import { openDialogs, phase, tapMap } from './battlePage';
import { openPage, PACKAGE, testBrowser } from './chromium';

let server: Server;
let world: WorldServer;
/** All pages come to the server by way of it. */
let line: BadLine;
let session: BattleSession | null = null;
/** Seconds of the battle in a tenth of a second. */
let pace = 0.1;
let pacing: ReturnType<typeof setInterval>;
/** The seconds that players have for their first goals don't pass. */
let isOpeningHeld = false;
/** Where the battle was told to send regiments, in its order. */
let goals: unknown[] = [];

/**
 * Wraps `createBattle` for the server. `now` and `manual` stand after the given options and so
 * replace them. `now` looks at `isOpeningHeld` on every call, so a test can release a battle that
 * has already begun.
 */
const create: CreateBattle = (model, context, options) => {
  const now = () => (isOpeningHeld ? 0 : (options?.now?.() ?? 0));
  const battle = createBattle(model, context, { ...options, now, manual: true });
  session = {
    ...battle,
    // Noted before the battle judges the order, so `goals` shows what has arrived, doubles
    // included, and not what was obeyed.
    onCommand(player, command) {
      if (command.type === 'battle.order') goals.push(command.x);
      battle.onCommand(player, command);
    },
  };
  return session;
};

beforeEach(async () => {
  pace = 0.1;
  isOpeningHeld = false;
  goals = [];
  // The line needs the port of a server that already listens.
  line = await openBadLine(await startServer());
  // `pace` and `session` are read anew at each tick, so a test can change the speed in the middle
  // of a battle: 0.1 is about real time, 4 about forty times as fast.
  pacing = setInterval(() => session?.advance(pace), 100);
});
afterEach(() => {
  clearInterval(pacing);
  line.close();
  stopServer();
});
const chromium = testBrowser();

/**
 * Port 0 takes any free one. A given port puts a new server where the old one was, so that `line`
 * still leads to it.
 */
async function startServer(port = 0): Promise<number> {
  world = createWorldServer(create);
  server = createPackageServer(PACKAGE, undefined, world);
  return listenLocally(server, port);
}

function stopServer(): void {
  // From here on the timer finds no battle to move.
  session = null;
  // Takes no new connections first, then ends the open ones, so that none can slip in between.
  server.close();
  server.closeAllConnections();
  world.dispose();
}

interface Player {
  page: Page;
  troubles: string[];
  /** The battle page. */
  address: string;
  /** The room that the lobby keeps for him. */
  home: string;
}

/** Each name of this machine is a player of his own. */
async function openPlayer(host: string): Promise<Player> {
  const site = `http://${host}:${line.port}`;
  // Any document of the site lets `ask` fetch with a plain path. A style sheet does so without
  // starting the game.
  const { page, troubles } = await openPage(chromium.browser, `${site}/offline/game/styles/tokens.css`);
  const { homeRoom } = await ask(page, '/session');
  return { page, troubles, address: `${site}/offline/game/`, home: homeRoom.id };
}

/** Asks the lobby service as a page of the player does. */
function ask(
  page: Page,
  route: string,
  data: object = {},
): Promise<{ homeRoom: { id: string; state: string } }> {
  // The function runs in the page and sees nothing of this file, so the address and the finished
  // body are handed to it. A bad status throws there and rejects the promise here.
  return page.evaluate(
    async ([address, body]) => {
      const headers = { 'Content-Type': 'application/json' };
      const answer = await fetch(address, { method: 'POST', headers, body });
      if (!answer.ok) throw new Error(`${address} answers ${answer.status}`);
      return answer.json();
    },
    [`/api/lobby${route}`, JSON.stringify(data)],
  );
}

/** Two players sit down in one room, begin a battle there, and go in. */
async function startBattle(settings: object = {}): Promise<[host: Player, guest: Player]> {
  const host = await openPlayer('127.0.0.1');
  const guest = await openPlayer('second.localhost');
  const room = `/rooms/${host.home}`;
  await ask(host.page, `${room}/settings`, { revision: 1, settings });
  await ask(guest.page, `${room}/join`, { slot: 3 });
  await ask(host.page, `${room}/start`);
  // Both go to the host's room, and the guest opens it after the host's page has loaded.
  for (const { page, address } of [host, guest]) await page.goto(`${address}?room=${host.home}`);
  return [host, guest];
}

const text = (page: Page, selector: string) => page.textContent(selector);
/** The page is in the first minute of a battle. */
const hasBegun = (page: Page) => expect.poll(() => text(page, '#clock')).toMatch(/^00:(?!00)/);

test('two players fight to the end, write to each other and fight once more, while a third one watches', async () => {
  // Set before the battle is made, so that its clock stands at 0 from the start, however slowly
  // the pages load. It is released once the goal is confirmed.
  isOpeningHeld = true;
  const [{ page, troubles, home }, guest] = await startBattle({ ownEra: '2030', enemyEra: '1970' });
  await expect.poll(() => text(page, '#deploymentCue')).toMatch(/^在屏幕上点击1次/);
  await tapMap(page, 0.8, 0.55);
  await expect.poll(() => text(page, '#deploymentCue')).toMatch(/^目的地已确认/);
  isOpeningHeld = false;

  await page.click('#chatEntry');
  await page.fill('#gameChatPanel input', '<b>你好</b>');
  await page.keyboard.press('Enter');
  await guest.page.click('#chatEntry');
  // The tags must be found in the text itself. Had the page taken them for markup, they would be
  // missing here.
  await expect.poll(() => text(guest.page, '.game-chat-messages')).toMatch(/^玩家.{4} <b>你好<\/b>$/);
  await page.click('#chatEntry');

  // Refuses 00:00 and takes 00:01 to 00:59, so it has to be asked while the first minute lasts.
  await hasBegun(page);
  await page.click('#commands [data-command="rush"]');
  await tapMap(page, 0.88, 0.55);
  // The order must have reached the battle before time is sped up.
  await expect.poll(() => goals.length).toBeGreaterThan(0);
  const watcher = await openPlayer('third.localhost');
  await watcher.page.goto(`${watcher.address}?room=${home}&spectate=1`);
  await expect.poll(() => text(watcher.page, '#waitingPlayers')).toBe('观战 · 战局已连接');

  pace = 4;
  // Three minutes at forty times the speed leave room for about two hours of battle.
  await expect.poll(() => session?.getResult(), { timeout: 3 * LONGEST_WAIT }).toBeTruthy();
  for (const player of [page, guest.page, watcher.page]) await player.waitForSelector('#resultDialog[open]');
  expect(await text(page, '#resultTitle')).toBe('胜利了');
  expect(await text(guest.page, '#resultTitle')).toBe('再接再厉');
  expect(await text(page, '#resultSummary')).toMatch(/战功分 \d+ · 经验分 \d+$/);

  // The next battle runs at this pace too. At 4 its first minute would be over in 1.5 s, and
  // `hasBegun` could miss it.
  pace = 0.1;
  await page.click('#rematch');
  await expect.poll(() => text(page, '#resultMessage')).toBe('等待原局玩家确认 1/2');
  await guest.page.click('#rematch');
  await hasBegun(guest.page);
  // The first page of each player was a style sheet, which names no icon.
  const all = [...troubles, ...guest.troubles, ...watcher.troubles];
  expect(all.filter((trouble) => !trouble.includes('/favicon.ico'))).toEqual([]);
});

test('a room is free again once both players have closed their battle there', async () => {
  const players = await startBattle();
  for (const { page } of players) {
    await hasBegun(page);
    await page.click('#newGame');
    await page.click('#confirmMatchAction');
    await expect.poll(() => text(page, '#resultTitle')).toBe('已关闭战局');
  }
  const [{ page }] = players;
  // The first player is the host, so his home room is the one they fought in. Its state is polled,
  // since it may change a little after the pages show their result.
  await expect.poll(async () => (await ask(page, '/session')).homeRoom.state).toBe('waiting');
});

test('over a slow line that is cut twice every order arrives once, and in its order', async () => {
  const [{ page }] = await startBattle();
  await hasBegun(page);
  // The line turns bad only now, so that both pages get in over a good one.
  line.delay = 300;
  line.late = 1000;
  // The handle keeps the object in the page, where its list goes on growing. Each `evaluate` on it
  // brings back a copy of that moment.
  const orders = await page.evaluateHandle(giveOrders);
  const accepted = () => orders.evaluate(({ accepted }) => accepted);
  // Counts from the moment of the call: 15 more orders take at least about 2.25 s at one every 150
  // ms.
  const expectMoreOrders = async (count: number) => {
    const before = (await accepted()).length;
    await expect.poll(async () => (await accepted()).length).toBeGreaterThanOrEqual(before + count);
  };
  for (let cuts = 0; cuts < 2; cuts++) {
    await expectMoreOrders(15);
    line.cut();
    // The line stays dead for half a second, in which about three more orders are given.
    await page.waitForTimeout(500);
    line.mend();
  }
  await expectMoreOrders(15);
  // No order may be added after the list is read, or the comparison would miss it.
  await orders.evaluate(({ timer }) => clearInterval(timer));
  const all = await accepted();
  await expect.poll(() => goals.length).toBeGreaterThanOrEqual(all.length);
  // Compares the whole lists, so a lost, doubled or swapped order shows.
  expect(goals).toEqual(all);
});

/** Sends a regiment a step further several times a second. Notes what the page has taken on to deliver. */
function giveOrders() {
  // This function is carried into the page as text, so it may use nothing of this file.
  const accepted: number[] = [];
  let x = 1000;
  const timer = setInterval(() => {
    const ids = [orvaneRiVoDesign?.getState().formations[0].id];
    const order = { command: 'advance', shape: '保持', heading: 0, era: '1970' };
    if (OrvDirectGame?.api?.send({ type: 'battle.order', ids, x, y: 900, ...order })) accepted.push(x);
    // Counts on even when an order wasn't taken, so each has a number of its own: 1000, 1001 and
    // so on. A refused one leaves the same gap in both lists.
    x += 1;
  }, 150);
  return { accepted, timer };
}

test('a player comes back after a reload and after closing the window, and hears when the server has lost his battle', async () => {
  const [{ page: first, address }] = await startBattle();
  await hasBegun(first);
  await first.reload();
  await expect.poll(() => phase(first)).toBe('running');

  await first.close();
  const page = await first.context().newPage();
  // Longer than the page waits for it.
  const answerLate = (route: Route) => void setTimeout(() => void route.continue().catch(() => {}), 3000);
  // Holds back the first request alone, and a second one goes through at once. The page may have
  // given up the first by the time it is let go, and the error of that is swallowed.
  await page.route('**/api/lobby/session', answerLate, { times: 1 });
  // The address names no room, so the page has to find the way back to the battle by itself.
  await page.goto(address);
  await expect.poll(() => text(page, '#waitingPlayers')).toMatch(/战局已连接$/);
  await expect.poll(async () => [await phase(page), await openDialogs(page)]).toEqual(['running', []]);

  // Read while the server still listens, since a closed one has no address.
  const { port } = server.address() as AddressInfo;
  // Cut before the server stops, so that the page meets a dead line first, and the new server,
  // which doesn't know the room, only after the mending.
  line.cut();
  // While an attempt is under way it says so; over a dead line that is a matter of moments.
  await expect.poll(() => text(page, '#networkRecovery p')).toMatch(/^(正在重连|网络连接失败)/);
  stopServer();
  await startServer(port);
  line.mend();
  const words = '这个房间已不在了。请检查网络，或返回大厅查看房间状态。';
  await expect.poll(() => text(page, '#networkRecovery p')).toBe(words);
});
