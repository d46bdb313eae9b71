/*
 * Plays several pages against one route with a clock set by hand, in a single test whose steps
 * build on each other. A host opens a room, a guest takes its offer and answers, and latecomers
 * find it taken, reopened or gone.
 */
import { expect, test } from 'vitest';
import { createNearbyRoute } from './nearbyRoute';
import type { Call } from './route';

const offerOf = (room: string) => JSON.stringify({ room, rules: { version: 'v' } });

test('pages find each other, and each offer goes to one guest', async () => {
  let now = 0;
  const looked = new Set<string>();
  const route = createNearbyRoute(
    () => now,
    (player) => looked.add(player),
  );
  // The page's name also serves as the player's id, which is why `looked` collects page names.
  const ask = async (page: string, op: string, more: object = {}) => {
    const body = Buffer.from(JSON.stringify({ page, op, ...more }));
    const answer = await route.answer({ body, player: { id: page } } as Call);
    return 'json' in answer ? (answer.json as Record<string, unknown>) : {};
  };
  const look = async (page: string) => (await ask(page, 'look')).rooms;
  const summary = { positions: { r0: '["a"]' }, profile: {}, settings: {} };
  const { descriptor } = await ask('host', 'start', { offer: offerOf('one'), summary });
  expect(descriptor).toEqual({ id: 'one', rules: { version: 'v' }, ...summary });
  expect([await look('host'), await look('guest')]).toEqual([[], [descriptor]]);

  expect([...looked]).toEqual(['host', 'guest']);

  const { offer, exchange } = await ask('guest', 'join', { target: descriptor });
  expect(offer).toBe(offerOf('one'));
  // Whoever knew the host's own name could speak for him.
  expect(exchange).not.toBe('host');
  await expect(ask('late', 'join', { target: descriptor })).rejects.toMatchObject({ status: 409 });
  // A host who has changed his seat has no second place to give away.
  await ask('host', 'start', { offer, summary });
  // The same offer came again, so the room stays taken and hidden from the list.
  expect(await look('late')).toEqual([]);
  await ask('guest', 'answer', { exchange, answer: 'yes' });
  // Looking empties the host's answers, so the second look finds none.
  expect([await ask('host', 'look'), await ask('host', 'look')]).toMatchObject([
    { answers: ['yes'] },
    { answers: [] },
  ]);

  // A different offer frees the room again.
  await ask('host', 'start', { offer: offerOf('two'), summary });
  expect(await look('late')).toMatchObject([{ id: 'two' }]);
  // One past the 5000 ms of silence: everyone was last seen at 0, so the host is dropped and his
  // exchange leads nowhere.
  now = 5001;
  expect(await look('late')).toEqual([]);
  await expect(ask('guest', 'answer', { exchange, answer: 'yes' })).rejects.toMatchObject({ status: 404 });
  // Far below the route's own limit of 256 KiB, so it is the check of the summary that refuses.
  const long = { offer: offerOf('long'), summary: { profile: 'x'.repeat(33_000) } };
  await expect(ask('host', 'start', long)).rejects.toMatchObject({ status: 413 });
  // A name that every plain object inherits must not pass for an action.
  await expect(ask('guest', 'constructor')).rejects.toMatchObject({ status: 400 });
});
