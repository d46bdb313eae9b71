import { createServer, type Server } from 'node:http';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { listenLocally } from './listenLocally';
import { createReplayRoute, REPLAY_ADDRESS } from './replayRoute';

let server: Server;
let address: string;

beforeAll(async () => {
  server = createServer(createReplayRoute());
  address = `http://127.0.0.1:${await listenLocally(server, 0)}${REPLAY_ADDRESS}`;
});
afterAll(() => server.close());

// What the game asks for is tested with the stores that ask for it.
test.each([
  ['a page of another site', {}, '{"action": "list"}', 403],
  ['an unknown wish', { 'X-Orv-Replay': '1' }, '{"action": "sing"}', 400],
  ['no JSON', { 'X-Orv-Replay': '1' }, '{', 400],
])('%s is refused', async (_, headers: Record<string, string>, body, status) => {
  expect((await fetch(address, { method: 'POST', headers, body })).status).toBe(status);
});
