/*
 * Calls the replay route's `answer` directly, without a server, to try its two limits: one for all
 * recordings, one for their records. Chunks go by query, wishes as JSON. The steps share one
 * route, so each builds on what is kept by then.
 */
import { expect, test } from 'vitest';
import { createReplayRoute } from './replayRoute';
import type { Call } from './route';

test('recordings are kept until they fill the memory, and find room again when others go', async () => {
  const { answer } = createReplayRoute();
  const ask = async (query: string, body: Buffer) =>
    answer({ query: new URLSearchParams(query), body } as Call);
  const wish = (value: object) => ask('', Buffer.from(JSON.stringify(value)));
  const write = (id: string, index: number) =>
    ask(`action=write&id=${id}&index=${index}&gzip=1`, Buffer.alloc(16e6, 5));

  await wish({ action: 'meta', meta: { id: 'a-1', duration: 9 } });
  // Each piece counts 16,000,000 bytes, its flag byte and 1024 more: sixteen make 256,016,400 of
  // 268,435,456, and a seventeenth doesn't fit.
  for (let index = 0; index < 16; index++) await write('a-1', index);
  // In the place of another one it takes no more room.
  await write('a-1', 3);
  await expect(write('b-1', 0)).rejects.toMatchObject({ status: 507 });
  expect(await wish({ action: 'list' })).toEqual({ json: [{ id: 'a-1', duration: 9 }] });
  expect(await ask('action=read&id=a-1&index=3', Buffer.alloc(0))).toMatchObject({ bytes: { 0: 1, 1: 5 } });

  await wish({ action: 'prune', ids: ['a-1'] });
  await write('b-1', 0);
  await expect(ask('action=read&id=a-1&index=3', Buffer.alloc(0))).rejects.toMatchObject({ status: 404 });

  const describe = (id: string) => wish({ action: 'meta', meta: { id, player: 'x'.repeat(1e6) } });
  // Two records of about 1,000,000 bytes fit into 2,097,152, a third doesn't.
  await describe('b-1');
  await describe('c-1');
  await expect(describe('d-1')).rejects.toMatchObject({ status: 507 });
});
