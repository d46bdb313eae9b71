/*
 * Plays the life of an account over bad connections and checks that its coins, victories and
 * officer level come out right. A simulated device is a map of stored texts, a cookie and a state
 * of its connection, and `ask` carries its requests to a server on a local port. Each story
 * disturbs the uploads in its own way. Then `comeTogether` restores the connections and lets the
 * pages exchange what they have, before the totals are compared.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import type { Server } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { listenLocally } from '../host/listenLocally';
import { createPackageServer } from '../host/packageServer';
import { playWith, selectAccount, switchLogin } from '../src/profile/platform/accountLogin';
import { refreshAccount } from '../src/profile/platform/accountRefresh';
import { cloudRequest } from '../src/profile/platform/accountService';
import { uploadJournal } from '../src/profile/platform/accountUpload';
import { activeAccount, readJournal } from '../src/profile/platform/journalStore';
import { openAccount } from '../src/profile/platform/openAccount';
import { type PlayedLink, testLink } from '../src/profile/platform/testing/testLink';

// The pages of several devices, the requests between them and the local server are real; only browsers are missing.

type Connection = 'good' | 'cut' | 'answers get lost' | 'never answers';

/**
 * What outlasts a page. Pages of one device share the same map, so a page is closed by simply
 * using it no more.
 */
interface Device {
  texts: Map<string, string>;
  cookie: string;
  connection: Connection;
  /** Requests that the server has got, and the page hears nothing of. */
  unanswered: number;
}

let folder: string;
let server: Server;
let port: number;
let battles: number;

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'orvane-accounts-'));
  battles = 0;
  // Port 0 lets the system pick a free one. `startServer` keeps the number, so a restart within a
  // test listens at the same address.
  port = 0;
  await startServer();
  vi.stubGlobal('document', { getElementById: () => null });
});

afterEach(async () => {
  // The server stops first, since it works in the folder that is deleted next.
  await stopServer();
  rmSync(folder, { recursive: true, force: true });
  vi.unstubAllGlobals();
});

async function startServer() {
  server = createPackageServer('.', folder);
  port = await listenLocally(server, port);
}

async function stopServer() {
  // `close` waits for open connections to end, and kept-alive ones could hold it up.
  server.closeAllConnections();
  await new Promise((resolve) => server.close(resolve));
}

const newDevice = (): Device => ({ texts: new Map(), cookie: '', connection: 'good', unanswered: 0 });

/** A page as the game opens it. What the device stores is all that it knows of earlier ones. */
function openPage(device: Device): PlayedLink {
  const link = testLink(device.texts, (address, request) => ask(device, address, request));
  openAccount(link);
  return link as PlayedLink;
}

async function ask(device: Device, address: string, request: RequestInit = {}): Promise<Response> {
  // Read once at the start: a request under way keeps the connection that it began with, even if
  // the story changes it meanwhile.
  const { connection } = device;
  // Fails before anything is sent, so the server knows nothing of the request.
  if (connection === 'cut') throw new TypeError('Failed to fetch');
  const headers = { ...request.headers, cookie: device.cookie };
  const response = await fetch(`http://127.0.0.1:${port}${address}`, { ...request, headers });
  // Node's `fetch` keeps no cookies, so the device does. Only the name and value before the first
  // semicolon are sent back, and an answer without a cookie leaves the old one.
  device.cookie = response.headers.get('set-cookie')?.split(';')[0] ?? device.cookie;
  // By now the server has handled the request, but to the page this looks just like a cut
  // connection.
  if (connection === 'answers get lost') throw new TypeError('Failed to fetch');
  if (connection !== 'never answers') return response;
  device.unanswered += 1;
  // Never settles, so the page that asked waits for good.
  return new Promise(() => {});
}

function begin({ account }: PlayedLink): string {
  // A new room number for each battle keeps the matches of a test apart.
  battles += 1;
  return account.beginMatch(`room:${battles}`, true, 'world') || '';
}

/**
 * Without a token it begins a match of its own. A story passes one when something else has to
 * happen between the beginning and the end of a battle.
 */
function win(page: PlayedLink, token = begin(page)) {
  const losses = { infantry: 10, vehicles: 0 };
  const result = { outcome: 'victory', elapsed: 300, ownLosses: losses, enemyLosses: losses } as const;
  expect(page.account.settle(token, result)).toMatchObject({ completed: 1 });
}

/** Three victories bring the first promotion, three more the second; each pays 100 coins. */
function winThree(page: PlayedLink) {
  for (let won = 0; won < 3; won += 1) win(page);
}

/** Costs 100 coins each time. */
const train = ({ account }: PlayedLink) => expect(account.upgradeOfficer(1)).toBe(true);

/**
 * Logs in on one page and answers a fresh one, which has to find the account in what the device
 * stored.
 */
async function register(device: Device): Promise<PlayedLink> {
  await switchLogin(openPage(device), { action: 'register', name: '阿明', password: '秘密' });
  return openPage(device);
}

/**
 * The code is asked for with the first device's cookie and redeemed with the second one's.
 */
async function linkDevice(page: PlayedLink, device: Device): Promise<PlayedLink> {
  const { code } = await cloudRequest(page, { action: 'invite' });
  const other = openPage(device);
  selectAccount(other, await cloudRequest(other, { action: 'link', code }));
  return openPage(device);
}

// In each of them the player wins six battles and trains his first officer once.
const stories: Record<string, (page: PlayedLink, device: Device, second: Device) => Promise<unknown>> = {
  async 'nothing happens besides'(page) {
    winThree(page);
    train(page);
    winThree(page);
  },
  async 'the page closes in the middle of an upload'(page, device) {
    device.connection = 'never answers';
    winThree(page);
    // Waits until the server really has a request; closing the page earlier would not be the
    // middle of an upload.
    await expect.poll(() => device.unanswered).toBeGreaterThan(0);
    train(page);
    device.connection = 'good';
    // The old page still hangs on its upload. The new one has only the stored texts to go by.
    winThree(openPage(device));
  },
  async 'the connection is cut, and answers get lost when it comes back'(page, device) {
    device.connection = 'cut';
    winThree(page);
    await uploadJournal(page);
    expect(page.uploadError).toBe('账号同步失败，请重新进入大厅');
    // From here the server gets the operations while the page takes them for unsent. They come
    // again with a later upload and must not count twice.
    device.connection = 'answers get lost';
    train(page);
    await uploadJournal(page);
    winThree(page);
    await uploadJournal(page);
  },
  async 'two pages are open, and both upload'(page, device) {
    const other = openPage(device);
    winThree(page);
    // This battle begins before the other page trains and ends after it, so both pages change the
    // same stored account in turns.
    const token = begin(page);
    train(other);
    win(page, token);
    // Both uploads run at once over the same stored operations, which must still count once.
    await Promise.all([uploadJournal(page), uploadJournal(other)]);
    win(other);
    // Three victories, the one begun early and one on each page make six.
    win(page);
    await Promise.all([refreshAccount(page), refreshAccount(other)]);
  },
  async 'another device logs in by a code and goes on'(page, _, second) {
    winThree(page);
    await uploadJournal(page);
    const other = await linkDevice(page, second);
    train(other);
    // The second device goes first, so that its training is on the server when the first page
    // refreshes.
    await refreshAccount(other);
    await refreshAccount(page);
    winThree(page);
  },
  async 'two devices play without a connection'(page, device, second) {
    winThree(page);
    // The first three victories must be uploaded before the second device joins: they bring the
    // 100 coins that it spends on the training later, without a connection.
    await uploadJournal(page);
    const other = await linkDevice(page, second);
    device.connection = 'cut';
    second.connection = 'cut';
    winThree(page);
    train(other);
    await Promise.all([uploadJournal(page), uploadJournal(other)]);
  },
  async 'the server starts anew'(page) {
    winThree(page);
    await uploadJournal(page);
    await stopServer();
    train(page);
    // Nobody listens on the port now. The upload has to end without throwing, and the training
    // waits on the device.
    await uploadJournal(page);
    // The same folder and port: the new server has only what the old one stored there.
    await startServer();
    winThree(page);
  },
  async 'the player leaves the account before everything is uploaded, and comes back'(page, device) {
    device.connection = 'cut';
    winThree(page);
    train(page);
    // Leaves the account while three victories and a training are still not uploaded.
    playWith(page);
    device.connection = 'good';
    await switchLogin(openPage(device), { action: 'select', name: '阿明', password: '秘密' });
    winThree(openPage(device));
  },
};

test.each(Object.entries(stories))('no coin, purchase or battle is lost when %s', async (_, story) => {
  const [device, second] = [newDevice(), newDevice()];
  // Only some stories use the second device; otherwise it stays without an account, and
  // `comeTogether` passes over it.
  await story(await register(device), device, second);

  for (const { account } of await comeTogether(device, second)) {
    const { balance, totals, career, officers } = account;
    const found = { balance, ...totals, battles: career.battles, level: officers[0]?.level };
    // Six victories bring two promotions of 100 coins each, and one training costs 100, so 100
    // remain. A lost or doubled operation would shift at least one of these numbers.
    expect(found).toMatchObject({ balance: 100, completed: 6, earned: 200, battles: 6, level: 2 });
  }
});

/** Every device that plays with the account opens a page, and all have told the platform everything. */
async function comeTogether(...devices: Device[]): Promise<PlayedLink[]> {
  const pages = devices.filter(({ texts }) => texts.has('orv.account.active')).map(openPage);
  for (const device of devices) device.connection = 'good';
  // Two rounds are needed: in the first each page brings its own operations, in the second it
  // learns what later pages brought. After one round the first page could miss the victories of
  // the last.
  for (const page of pages) await refreshAccount(page);
  for (const page of pages) {
    await refreshAccount(page);
    // No operation may be left waiting in the device's journal.
    expect(readJournal(page.storage, activeAccount(page.storage))?.ops).toEqual([]);
  }
  return pages;
}

test('battles against the computer count on every device, although each numbers its own', async () => {
  const [device, second] = [newDevice(), newDevice()];
  const pages = [await register(device)];
  pages.push(await linkDevice(pages[0], second));
  device.connection = 'cut';
  // Without a room the device numbers the match itself, so both may come up with the same number.
  // The account must still count two battles.
  for (const page of pages) win(page, page.account.beginMatch() || '');
  const counted = (await comeTogether(device, second)).map(({ account }) => account.career.battles);
  expect(counted).toEqual([2, 2]);
});

test('the device keeps its own account while another page of it plays with the platform', async () => {
  const device = newDevice();
  const page = openPage(device);
  winThree(page);
  const own = page.account.terminalId;
  // Registers through other pages over the same texts, while `page` stays open with the device's
  // own account.
  await register(device);
  await refreshAccount(page);
  winThree(page);
  // Six victories and no training: two promotions leave 200 coins.
  expect(page.account).toMatchObject({ terminalId: own, balance: 200 });
  device.texts.set('orv.account.active', '');
  expect(openPage(device).account).toMatchObject({ terminalId: own, balance: 200 });
});
