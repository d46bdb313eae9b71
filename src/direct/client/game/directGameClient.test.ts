/*
 * Plays battles between two test pages in one shared world, so that commands, departures and lost
 * links pass through the client on both sides. After the exchange of offer and answer, the tests
 * write packets as the battle would, through the host's entry in battles. What a page heard is
 * then read from its recorded calls and closing reasons. Time and network flow are moved by hand,
 * so whatever waits for a timer needs pass or until.
 */
import { expect, test, vi } from 'vitest';
import { settle } from '../testing/testEnvironment';
import { openTestPage, type TestPage } from '../testing/testPage';
import { pass, profileOf, until } from '../testing/testRoom';
import type { DirectClientListener } from './clientTypes';

/**
 * Ann hosts and Ben joins in her world. Ben's answer is made from Ann's offer, and she starts
 * after accepting it; on return both clients are ready. Her second create has to throw because the
 * first room still stands.
 */
async function startBattle(listener?: DirectClientListener): Promise<{ ann: TestPage; ben: TestPage }> {
  const ann = openTestPage();
  const ben = openTestPage(ann, listener);
  const host = ann.client.create();
  expect(() => ann.client.create()).toThrow('Leave the current direct room first');
  const offer = await host.host(profileOf('a'), {});
  await host.accept(await ben.client.create().join(offer, profileOf('b')));
  await until(() => host.start(), ann.world);
  await until(() => ann.client.ready && ben.client.ready, ann.world);
  return { ann, ben };
}

const callsOf = ({ calls }: TestPage) => calls.map(([name]) => name);
/**
 * The commands that reached the page's first battle, parsed, in the order in which they came.
 */
const commands = ({ battles: [battle] }: TestPage) =>
  battle.told.flatMap(({ type, text }) => (type === 'command' ? [JSON.parse(text as string)] : []));

test('both pages show the battle, and commands arrive numbered, in their order, and not too fast', async () => {
  const { ann, ben } = await startBattle();
  for (const page of [ann, ben])
    expect(callsOf(page)).toEqual(['beforeStart', 'snapshot', 'suspendBattle', 'resumeNetwork']);
  for (let i = 1; i <= 3; i++) expect(ben.client.send({ type: 'battle.order', x: i })).toBe(true);
  // The text alone has 32768 bytes and the JSON around it adds more, so the command is refused and
  // uses up no number: sequence stays at 3. Of the three accepted, one has gone out, two are
  // queued, and none is confirmed yet.
  expect(ben.client.send({ type: 'battle.order', text: 'x'.repeat(32_768) })).toBe(false);
  expect(ben.client.getState().commands).toEqual({ queued: 2, pending: 3, sequence: 3 });
  await pass(400, ann.world);
  const orders = commands(ann).filter(({ type }) => type === 'battle.order');
  expect(orders.map(({ x, sequence }) => [x, sequence])).toEqual([1, 2, 3].map((i) => [i, i]));
  expect(ben.client.getState().commands).toEqual({ queued: 0, pending: 0, sequence: 3 });
  // No time passes between these, so the queue fills up and the next command is refused.
  for (let i = 0; i < 64; i++) ben.client.send({ type: 'battle.order' });
  expect(ben.client.send({ type: 'battle.order' })).toBe(false);
  expect(ben.client.getTraffic()).toMatchObject({ byteScope: 'compressed-datachannel-with-chunk-headers' });
});

test('whoever leaves the battle stays in the room, and hears and wins nothing by waiting', async () => {
  const { ann, ben } = await startBattle();
  ben.client.depart();
  await pass(100, ann.world);
  expect(ann.calls.at(-1)).toEqual(['departure', true]);
  // The battle goes on saying something, which only tells that the link is alive.
  for (let seconds = 0; seconds < 30; seconds += 2) {
    // Thirty seconds of packets outlast the 20 seconds of silence that would end the room. They
    // count as signs of life for Ben, though his bridge gets no notice.
    for (const { client } of [ann, ben]) ann.battles[0].write(client.getPlayer(), { type: 'battle.notice' });
    await pass(2000, ann.world);
  }
  expect([callsOf(ben).includes('notice'), ben.closed, ann.closed]).toEqual([false, [], []]);
  ben.client.leaveBattle();
  await until(() => ann.closed.length > 0, ann.world);
  // The bridge hears true from a player who left on purpose and false from one who lost the other
  // side.
  expect([ben.closed, ben.calls.at(-1)]).toEqual([['Direct room closed'], ['disconnected', true]]);
  expect([ann.closed, ann.calls.at(-1)]).toEqual([['RTC channel closed'], ['disconnected', false]]);
  expect(ben.client.create().status().state).toBe('idle');
});

test('a battle that loses its host before it is decided says how to go on, and else how it has ended', async () => {
  const result = { outcome: 'victory' };
  for (const [packet, times] of [
    [{ type: 'battle.notice' }, 1],
    [{ type: 'battle.snapshot', state: { result } }, 0],
  ] as const) {
    const interrupted = vi.fn();
    const { ann, ben } = await startBattle({ interrupted });
    // The line is slow, and the host doesn't wait for anybody.
    ann.world.network.setFlowing(false);
    // Nothing flows now, so the packet is still on its way when Ann leaves. It has to be handled
    // before the room closes: a result that came later could not mark the battle as decided, and
    // interrupted would be called.
    ann.battles[0].write(ben.client.getPlayer(), packet);
    await pass(200, ann.world);
    ann.client.leaveBattle();
    await pass(200, ann.world);
    ann.world.network.setFlowing(true);
    await until(() => ben.closed.length > 0, ann.world);
    expect(interrupted).toHaveBeenCalledTimes(times);
  }
});

test('a host who closes his window is gone at once, whatever is still on its way', async () => {
  const { ann, ben } = await startBattle();
  ann.world.network.setFlowing(false);
  ann.battles[0].write(ben.client.getPlayer(), { type: 'battle.notice' });
  await settle();
  ann.client.leaveBattle();
  ann.world.events.dispatchEvent(new Event('pagehide'));
  // Time stands still: no timer runs in a closed page.
  await settle();
  expect(ben.closed).toEqual(['RTC channel closed']);
});

test('a battle that falls silent or says what it may not ends the room with its reason', async () => {
  const silent = await startBattle();
  // The client looks every 2 seconds and gives up after more than 20 without a packet, so 26 leave
  // time for that look.
  await pass(26_000, silent.ann.world);
  expect(silent.ben.closed).toEqual(['Direct state timeout']);
  // An opening packet is refused because no opening is under way, and a welcome because it names
  // another player than the room did.
  const words: [string, object][] = [
    ['boom', { type: 'battle.error', message: 'boom' }],
    ['Invalid direct opening progress', { type: 'battle.opening' }],
    ['Direct welcome identity mismatch', { type: 'room.welcome', player: 'other', lastCommandSequence: 0 }],
  ];
  for (const [reason, packet] of words) {
    const { ben, ann } = await startBattle();
    ann.battles[0].write(ben.client.getPlayer(), packet);
    await until(() => ben.closed.length > 0, ann.world);
    expect(ben.closed).toEqual([reason]);
  }
});
