/*
 * Runs a real package server on a free local port and checks what it answers over HTTP. The
 * folder, server and port are set up once and shared by the tests, which cover files and ranges,
 * connections and ports, foreign requests, and the player's cookie. Tests that need another server
 * start their own. The last test calls `findRoute` directly.
 */
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { type IncomingMessage, type RequestOptions, request, type Server } from 'node:http';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { listenLocally } from './listenLocally';
import { createPackageServer } from './packageServer';
import { findRoute } from './route';

let folder: string;
let server: Server;
let port: number;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'orvane-host-'));
  mkdirSync(join(folder, 'package/place'), { recursive: true });
  writeFileSync(join(folder, 'package/place/index.html'), 'page');
  // Lies beside the package, not in it, as the target for addresses that try to climb out.
  writeFileSync(join(folder, 'secret'), 'secret');
  server = createPackageServer(join(folder, 'package'));
  port = await listenLocally(server, 0);
});

afterAll(() => {
  server.close();
  rmSync(folder, { recursive: true, force: true });
});

// `fetch` would tidy addresses up before it sends them, and sets headers of its own.
const ask = (path: string, options: RequestOptions = {}, body = '') =>
  new Promise<IncomingMessage>((resolve, reject) => {
    // Without an agent each request has a connection of its own. The body is drained unread, as
    // callers look only at status and headers.
    request({ host: '127.0.0.1', port, path, agent: false, ...options }, (answer) => resolve(answer.resume()))
      .on('error', reject)
      .end(body);
  });

// The 400s leave the package, as written or once `%2f` is decoded, or can't be a path: a null
// byte, and `%ff`, which is no valid UTF-8. A path below a file is merely not found.
test.each([
  ['/place/', 200],
  ['/place/index.html?mode=x', 200],
  ['/place/missing.js', 404],
  ['/place/index.html/x', 404],
  ['/../secret', 400],
  ['/..%2fsecret', 400],
  ['/%00', 400],
  ['/%ff', 400],
])('%s answers %i', async (path, status) => {
  expect((await ask(path)).statusCode).toBe(status);
});

// The file has four bytes, 0 to 3, so `bytes=2-` ends at 3. A start of 9 lies behind the end, and
// the whole file is sent with 200 instead of an error.
test.each([
  [undefined, 200, 'page', undefined],
  ['bytes=1-2', 206, 'ag', 'bytes 1-2/4'],
  ['bytes=2-', 206, 'ge', 'bytes 2-3/4'],
  ['bytes=9-', 200, 'page', undefined],
])('of a file the range %s is sent', async (range, status, text, part) => {
  const answer = await fetch(`http://127.0.0.1:${port}/place/`, { headers: range ? { range } : {} });
  expect([answer.status, await answer.text()]).toEqual([status, text]);
  expect(answer.headers.get('content-range') ?? undefined).toBe(part);
});

// The location is relative: seen from `/place`, `place/` leads to `/place/`.
test('a folder without its closing slash leads into the folder and keeps the parameters', async () => {
  const { statusCode, headers } = await ask('/place?compat=legacy');
  expect([statusCode, headers.location]).toEqual([302, 'place/?compat=legacy']);
});

test('a download that is cut leaves no file open', async () => {
  writeFileSync(join(folder, 'package/film.mp4'), Buffer.alloc(20e6));
  const openFiles = () => readdirSync('/dev/fd').length;
  const before = openFiles();
  // Each download is dropped as soon as its headers are there, with most of the 20 MB still to
  // come. One file left open for each of the 30 would break the bound of 15, which leaves room for
  // connections that are still closing. Listing `/dev/fd` needs a system that has it.
  for (let i = 0; i < 30; i++) (await ask('/film.mp4')).destroy();
  await expect.poll(openFiles).toBeLessThan(before + 15);
});

test('whoever asks on before he has his answer is cut off', async () => {
  const line = connect(port, '127.0.0.1').resume();
  // Both requests go out in one write, so the second arrives before the first is answered. Not a
  // byte may come back, even for the first. The error listener is needed because a reset
  // connection would otherwise fail the run.
  line.write('GET /place/ HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n'.repeat(2));
  await new Promise((closed) => line.on('close', closed).on('error', () => {}));
  expect(line.bytesRead).toBe(0);
});

test('a taken port gives way to the next free one, but not when it was asked for', async () => {
  const second = createPackageServer(folder);
  await expect(listenLocally(second, port)).rejects.toThrow('EADDRINUSE');
  // The third argument is what allows moving on to later ports; without it the taken port is an
  // error.
  expect(await listenLocally(second, port, 50)).toBeGreaterThan(port);
  second.close();
});

test('a server that can read no accounts says so, and does not begin without them', async () => {
  const first = createPackageServer(folder);
  const free = await listenLocally(first, 0);
  await new Promise((closed) => first.close(closed));
  // A folder stands where the accounts file for this port would be, so reading it fails. The port
  // has to be known beforehand because the file is named after it.
  mkdirSync(join(folder, `kept/${free}.json`), { recursive: true });
  const second = createPackageServer(folder, join(folder, 'kept'));
  await expect(listenLocally(second, free)).rejects.toThrow(`kept/${free}.json can't be read`);
});

const json = { 'Content-Type': 'application/json' };
const replay = '/api/terminal/replay';
const session = '/api/lobby/session';

test.each([
  ['a name of this machine', session, { Host: 'second.localhost:80', ...json }, '{}', 200],
  ['the server’s page', session, { Host: 'localhost', Origin: 'http://localhost', ...json }, '{}', 200],
  ['a foreign name that leads here', session, { Host: 'localhost.example', ...json }, '{}', 403],
  ['a page of another site', session, { Origin: 'http://example.org', ...json }, '{}', 403],
  ['a page without a site', session, { Origin: 'null', ...json }, '{}', 403],
  ['a form of another site', session, { 'Content-Type': 'text/plain' }, '{}', 403],
  ['more than a service takes', session, json, ' '.repeat(2000), 413],
  ['no JSON', replay, json, '{', 400],
  ['JSON that could not be written again', replay, json, '['.repeat(7000) + ']'.repeat(7000), 400],
  ['an unknown wish', replay, { 'X-Orv-Replay': '1' }, '{"action": "sing"}', 400],
])('%s is answered as it should', async (_, path, headers, body, status) => {
  expect((await ask(path, { method: 'POST', headers }, body)).statusCode).toBe(status);
});

test('a page brings a cookie for newcomers, and takes none away that the browser hides', async () => {
  const cookieOf = async (headers: RequestOptions['headers']) =>
    (await ask('/place/', { headers })).headers['set-cookie']?.[0];
  const cookie = await cookieOf({});
  expect(cookie).toMatch(/^orv-player=[0-9a-f]{64}; .*HttpOnly; SameSite=Strict$/);
  // A valid cookie is found among others and sent again unchanged, while a value of the wrong form
  // is replaced by a new one.
  expect(await cookieOf({ Cookie: `theme=dark; ${cookie?.split(';')[0]}` })).toBe(cookie);
  expect(await cookieOf({ Cookie: 'orv-player=guessed' })).toMatch(/^orv-player=[0-9a-f]{64};/);
  // Browsers hold back a `SameSite=Strict` cookie when a link on another site is followed. The
  // server can't tell such a player from a newcomer, and a new cookie would overwrite the one he
  // has.
  const link = { 'Sec-Fetch-Site': 'cross-site', 'Sec-Fetch-Mode': 'navigate' };
  expect((await ask('/place/', { headers: link })).statusCode).toBe(200);
  expect(await cookieOf(link)).toBeUndefined();
});

// An address ending in a slash stands for everything below it, others only for themselves. So
// `session/1` falls back to `rooms`, and `/api/rooms` without its slash finds nothing.
test('a service may answer for everything below its address', () => {
  const routes = new Map([
    ['/api/rooms/', 'rooms'],
    ['/api/rooms/session', 'session'],
  ]);
  const addresses = [
    '/api/rooms/1/battle',
    '/api/rooms/session',
    '/api/rooms/session/1',
    '/api/rooms',
    '/'.repeat(15_000),
  ];
  expect(addresses.map((address) => findRoute(routes, address))).toEqual([
    'rooms',
    'session',
    'rooms',
    undefined,
    undefined,
  ]);
});
