import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { get, type IncomingMessage, type Server } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { listenLocally } from './listenLocally';
import { createPackageServer } from './packageServer';

let folder: string;
let server: Server;
let port: number;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'orvane-host-'));
  mkdirSync(join(folder, 'package/game'), { recursive: true });
  writeFileSync(join(folder, 'package/game/index.html'), 'page');
  writeFileSync(join(folder, 'secret'), 'secret');
  server = createPackageServer(join(folder, 'package'));
  port = await listenLocally(server, 0);
});

afterAll(() => {
  server.close();
  rmSync(folder, { recursive: true, force: true });
});

// `fetch` would tidy these addresses up before it sends them.
const ask = (path: string) =>
  new Promise<IncomingMessage>((resolve, reject) => {
    get({ host: '127.0.0.1', port, path, agent: false }, (response) => resolve(response.resume())).on(
      'error',
      reject,
    );
  });

test.each([
  ['/game/', 200],
  ['/game/index.html?mode=x', 200],
  ['/game/missing.js', 404],
  ['/game/index.html/x', 404],
  ['/../secret', 400],
  ['/..%2fsecret', 400],
  ['/%00', 400],
  ['/%ff', 400],
])('%s answers %i', async (path, status) => {
  expect((await ask(path)).statusCode).toBe(status);
});

test('a folder without its closing slash leads into the folder and keeps the parameters', async () => {
  const { statusCode, headers } = await ask('/game?compat=legacy');
  expect([statusCode, headers.location]).toEqual([302, 'game/?compat=legacy']);
});

test('a taken port gives way to the next free one, but not when it was asked for', async () => {
  const second = createPackageServer(folder);
  await expect(listenLocally(second, port)).rejects.toThrow('EADDRINUSE');
  expect(await listenLocally(second, port, 50)).toBeGreaterThan(port);
  second.close();
});
