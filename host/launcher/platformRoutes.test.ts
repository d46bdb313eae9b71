/*
 * Asks a running package server over real HTTP, so that routes, cookies, headers and kept tables
 * are tested together. Each test begins with an empty temporary folder and a server of its own,
 * and a player is nothing more than his cookie. Calling start again on the same folder plays a
 * restart.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { type IncomingMessage, request, type Server } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { listenLocally } from '../listenLocally';
import { createPackageServer } from '../packageServer';
import { hostFolder } from './packageBuild';

let folder: string;
let server: Server;
let port: number;

/**
 * With 0 the system picks a free port, and port holds the one it picked. A restart passes the
 * former number instead.
 */
async function start(wanted = 0): Promise<void> {
  server = createPackageServer(folder, folder);
  port = await listenLocally(server, wanted);
}

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'orvane-platform-'));
  await start();
});
afterEach(() => {
  server.close();
  rmSync(folder, { recursive: true, force: true });
});

const own = { 'Content-Type': 'application/json' };
const player = (digit: string) => ({ Cookie: `orv-player=${digit.repeat(64)}` });

/** Answers the JSON, or the status of a refusal. `fetch` would set some headers itself. */
async function ask(path: string, headers: Record<string, string>, content?: unknown): Promise<unknown> {
  // Only undefined makes it a GET; null would be posted as JSON.
  const method = content === undefined ? 'GET' : 'POST';
  // Each request gets a connection of its own, so none is reused after its server has closed.
  const asking = request({ port, path, method, headers, agent: false });
  asking.end(content === undefined ? undefined : JSON.stringify(content));
  const [answer]: IncomingMessage[] = await once(asking, 'response');
  const text = Buffer.concat(await answer.toArray()).toString();
  return answer.statusCode === 200 ? JSON.parse(text) : answer.statusCode;
}

test('what a player has chosen outlives the server, and belongs to him alone', async () => {
  const address = '/api/offline/preferences';
  await ask(address, { ...own, ...player('a') }, { name: '阿明', coins: '5' });
  // Only coins is sent, and name stays because the change is merged into what is stored. The null
  // is kept as a value and doesn't remove the field.
  const changed = await ask(address, { ...own, ...player('a') }, { coins: null });
  expect(changed).toEqual({ name: '阿明', coins: null });
  expect(await ask(address, { ...own, ...player('a') }, { coins: 7 })).toBe(400);
  const kept = port;
  // The callback of close waits for open connections, so these are ended at once. Only then is the
  // port free for the next server.
  await new Promise((closed) => server.close(closed).closeAllConnections());
  await start(kept);
  expect(await ask(address, player('a'))).toEqual({ name: '阿明', coins: null });
  expect(await ask(address, player('b'))).toEqual({});
});

test('a login chosen in the launcher is handed out once, to its player', async () => {
  const intent = { action: 'select', name: '阿明', password: '秘密' };
  const answer = await ask('/platform/start', { ...own, ...player('a') }, { intent });
  expect(answer).toEqual({ url: '/game/?mode=online' });
  const take = (digit: string) => ask('/api/offline/account-intent', player(digit));
  // The three run one after the other: b finds nothing and doesn't use up the login of a, who gets
  // it the first time only.
  expect([await take('b'), await take('a'), await take('a')]).toEqual([null, intent, null]);
});

test('a wish for battles with others counts once', async () => {
  const wish = { kind: 'wishes', id: 'c'.repeat(32) };
  await ask('/api/platform/interest', own, wish);
  // Wishes are kept by id, so the same id replaces its entry and the count stays at 1.
  expect(await ask('/api/platform/interest', own, wish)).toMatchObject({ wishes: 1 });
  expect(await ask('/api/platform/interest', own, { ...wish, id: '<b>' })).toBe(400);
  expect(await ask('/api/platform/status', {})).toMatchObject({ networkEnabled: true, wishes: 1 });
});

// The second value is put before the address. The temporary folder has no build file, for which
// readBuild answers v0, hence that name here.
test.each([
  ['another server on this machine', '', { 'Sec-Fetch-Site': 'same-site', 'Sec-Fetch-Mode': 'no-cors' }],
  ['a window that another site opens', '', { 'Sec-Fetch-Site': 'cross-site', 'Sec-Fetch-Mode': 'navigate' }],
  [
    'a window below the folder of the host',
    hostFolder('v0'),
    { 'Sec-Fetch-Site': 'same-site', 'Sec-Fetch-Mode': 'navigate' },
  ],
])('%s takes no login away', async (_, folder, headers) => {
  const intent = { action: 'select', name: '阿明' };
  const address = '/api/offline/account-intent';
  await ask('/platform/start', { ...own, ...player('a') }, { intent });
  expect(await ask(folder + address, { ...headers, ...player('a') })).toBe(403);
  // The refusal has to come before the login is taken out, or its player would find null here.
  expect(await ask(address, player('a'))).toEqual(intent);
});
