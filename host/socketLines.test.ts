/*
 * Joins a real page and server over a local port, then lets the page stop reading, so that what
 * the server sends piles up in `line`. One test answers the page, the other talks to it unasked.
 */
import { once } from 'node:events';
import { createServer, type Server } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { listenLocally } from './listenLocally';
import { createSocketServer, hear, tell } from './socketLines';

const LARGE = 'x'.repeat(30_000);

let server: Server;
/** Never reads. */
let page: WebSocket;
let line: WebSocket;

beforeEach(async () => {
  server = createServer();
  const sockets = createSocketServer({});
  // The listener must stand before the page connects, or its upgrade would find nobody.
  const opened = new Promise<WebSocket>((resolve) => {
    server.on('upgrade', (request, stream, head) => sockets.handleUpgrade(request, stream, head, resolve));
  });
  page = new WebSocket(`ws://127.0.0.1:${await listenLocally(server, 0)}`);
  await once(page, 'open');
  page.pause();
  line = await opened;
});
afterEach(() => {
  // A paused page wouldn't read a closing handshake, so it is cut off.
  page.terminate();
  server.close();
});

test('a page that asks on without reading gets few answers', async () => {
  hear(line, (text) => tell(line, text));
  for (let i = 0; i < 2000; i++) page.send(LARGE);
  await expect.poll(() => line.bufferedAmount).toBeGreaterThan(0);
  await wait(300);
  // Echoing everything would be 60 MB. `hear` pauses the line above 262,144 waiting bytes, so
  // little more gathers.
  expect(line.bufferedAmount).toBeLessThan(2e6);
});

test('a page that never reads what others tell it is cut off', async () => {
  const closed = once(line, 'close');
  // Past 8,388,608 waiting bytes, some 280 messages, `tell` terminates the line.
  for (let i = 0; i < 2000; i++) tell(line, LARGE);
  await closed;
});
