/*
 * Tests whole links, a host and its guests, in a simulated world whose clock and network the tests
 * move themselves. Each link writes what its listener hears into a list, and the tests compare
 * these lists with the expected messages and reasons for closing. Most begin with two links
 * already joined, while those about invitations and waiting stop somewhere in the handshake. Since
 * time passes only when told, limits can be checked to the millisecond.
 */
import { expect, test } from 'vitest';
import { INVITATION_RULES, settle, testEnvironment } from '../testing/testEnvironment';
import { createChunkAssembler, encodeChunk } from './chunks';
import type { LinkListener, LinkOptions, PeerLink } from './linkTypes';
import { createRtcLink } from './peerLink';

type Heard = { type: string; value?: unknown }[];

const environment = () => testEnvironment();

function openLink(
  world: ReturnType<typeof environment>,
  heard: Heard,
  more: Partial<LinkOptions> = {},
): PeerLink {
  // Makes one listener function for each kind of event, all writing to the same list, so the order
  // between kinds is kept too.
  const note = (type: string) => (value?: unknown) => void heard.push({ type, value });
  const listener: LinkListener = {
    opened: note('opened'),
    message: note('message'),
    sent: note('sent'),
    closed: note('closed'),
  };
  return createRtcLink({
    environment: world,
    rules: INVITATION_RULES,
    permitted: () => true,
    listener,
    ...more,
  });
}

async function connect() {
  const world = environment();
  const heard: { host: Heard; guest: Heard } = { host: [], guest: [] };
  const host = openLink(world, heard.host);
  const guest = openLink(world, heard.guest);
  // Runs from the inside out: the host's offer, the guest's answer, the host's acceptance.
  await host.accept(await guest.answer(await host.offer('room')));
  await settle();
  expect(heard).toEqual({ host: [{ type: 'opened' }], guest: [{ type: 'opened' }] });
  // Forgets the 'opened' events, so that a test sees only what happens after joining.
  heard.host.length = heard.guest.length = 0;
  return { world, host, guest, heard };
}

const bytes = (length: number, value = 65) => new Uint8Array(length).fill(value);
const messages = (heard: Heard) => heard.flatMap(({ type, value }) => (type === 'message' ? [value] : []));
const reasonsOf = (heard: Heard) => heard.flatMap(({ type, value }) => (type === 'closed' ? [value] : []));

test('two devices join by two texts and send each other whole messages, in their order', async () => {
  const { world, host, guest, heard } = await connect();
  expect(host.status().timers + guest.status().timers).toBe(0);
  expect(await host.route()).toBe('relay');
  // A piece carries 12,288 bytes: the first size fills exactly one, the second needs another for a
  // single byte, and the last takes 170 full pieces and one of 8,192 bytes.
  const sizes = [12_288, 12_289, 1, 2_097_152];
  for (const size of sizes) expect(host.send({ data: bytes(size), binary: size === 1, id: size })).toBe(true);
  // Pieces leave over several rounds. The 2.5 seconds that pass in all stay below the ten allowed
  // for an incomplete message.
  for (let i = 0; i < 100; i++) {
    await settle();
    world.clock.pass(25);
  }
  expect(messages(heard.guest).map((one) => (one as { data: Uint8Array }).data.length)).toEqual(sizes);
  // Each id equals its size, so the 'sent' events must come in the order of sending, with no other
  // event between them.
  expect(heard.host.map(({ value }) => value)).toEqual(sizes);
  expect(host.status()).toMatchObject({ queuedBytes: 0, queuedPackets: 0, timers: 0 });
  expect(guest.status().receivedBytes).toBe(host.status().sentBytes);

  // A guest may send only text, and at most 32,768 bytes of it; the first two never reach the
  // queue.
  expect(guest.send({ data: bytes(5), binary: true })).toBe(false);
  expect(guest.send({ data: bytes(32_769), binary: false })).toBe(false);
  expect(guest.send({ data: bytes(32_768), binary: false })).toBe(true);
  await settle();
  expect(messages(heard.host)).toHaveLength(1);

  guest.close('Done');
  // Only the first reason is reported.
  guest.close('Again');
  await settle();
  expect([reasonsOf(heard.guest), reasonsOf(heard.host)]).toEqual([['Done'], ['RTC channel closed']]);
  expect(host.status()).toMatchObject({ state: 'closed', bufferedBytes: 0, timers: 0 });
  expect(await host.route()).toBe('unknown');
});

test('a guest who sends too much at once, or something that is no message, loses his link', async () => {
  const quick = await connect();
  // The clock stands still, so all of these fall into one window; 30 are allowed and the next one
  // ends the link.
  for (let i = 0; i < 30; i++) quick.guest.send({ data: bytes(9), binary: false });
  await settle();
  expect(reasonsOf(quick.heard.host)).toEqual([]);
  quick.guest.send({ data: bytes(9), binary: false });
  await settle();
  expect(reasonsOf(quick.heard.host)).toEqual(['RTC command rate exceeded']);

  // In turn: no buffer at all; one byte more than header and payload allow; a foreign header;
  // binary from a guest; a message one byte too long; a sequence of 3 where 1 is due; and bytes
  // that aren't UTF-8.
  const foreign: [string, unknown][] = [
    ['Invalid RTC chunk', 'text'],
    ['Invalid RTC chunk', bytes(12_309).buffer],
    ['Invalid RTC packet boundary', bytes(30).buffer],
    ['Invalid RTC packet boundary', encodeChunk(bytes(9), true, 1, 0).buffer],
    ['Invalid RTC packet boundary', encodeChunk(bytes(32_769), false, 1, 0).buffer],
    ['Invalid RTC packet sequence', encodeChunk(bytes(9), false, 3, 0).buffer],
    ['The encoded data was not valid for encoding utf-8', encodeChunk(bytes(9, 255), false, 1, 0).buffer],
  ];
  for (const [reason, data] of foreign) {
    const { world, heard } = await connect();
    // The host makes its peer first, so index 0 is the host's side.
    world.network.peers[0].channel?.onmessage?.({ data: data as ArrayBuffer });
    expect(reasonsOf(heard.host), reason).toEqual([reason]);
  }
  const assembler = createChunkAssembler(true, false);
  assembler.push(encodeChunk(bytes(20_000), false, 1, 0).buffer);
  expect(assembler.pending()).toBe(true);
  // The first piece brought 12,288 of 20,000 bytes. This one continues at the right offset and has
  // the right length for its own total, so only the differing total, 20,001, gives it away.
  expect(() => assembler.push(encodeChunk(bytes(20_001), false, 1, 12_288).buffer)).toThrow(
    'Discontinuous RTC packet',
  );
});

test('an invitation lets in only whoever has read it, and only in its time', async () => {
  const attempts: [string, (answer: { sdp: string }) => object][] = [
    ['RTC answer authentication failed', ({ sdp }) => ({ sdp: `${sdp}a=x\r\n` })],
    ['RTC answer room mismatch', () => ({ room: 'other' })],
  ];
  for (const [reason, change] of attempts) {
    const heard: Heard = [];
    const world = environment();
    const host = openLink(world, heard);
    const answer = await openLink(world, []).answer(await host.offer('room'));
    const read = JSON.parse(answer);
    const accepting = host.accept(JSON.stringify({ ...read, ...change(read) }));
    // The first acceptance is still verifying. This refusal doesn't close the link, so the list
    // below holds only the reason of the first.
    await expect(host.accept(answer)).rejects.toThrow('RTC answer not expected');
    await expect(accepting).rejects.toThrow(reason);
    expect(reasonsOf(heard)).toEqual([reason]);
  }

  const world = environment();
  const heard: Record<'host' | 'guest' | 'slow', Heard> = { host: [], guest: [], slow: [] };
  const host = openLink(world, heard.host);
  const text = await host.offer('room');
  await openLink(world, heard.guest).answer(text);
  // Whoever carries the answer by hand has as long as the invitation.
  await openLink(world, heard.slow).answer(text, true);
  // One millisecond before the invitation ends. The guest who answered without `byHand` gave up
  // after 20 seconds, while the host and the slow guest still wait.
  world.clock.pass(119_999);
  expect([heard.host, reasonsOf(heard.guest), heard.slow]).toEqual([[], ['RTC connection timeout'], []]);
  world.clock.pass(1);
  expect([reasonsOf(heard.host), reasonsOf(heard.slow)]).toEqual(Array(2).fill(['RTC invitation expired']));
});

test('a link that nobody empties, or whose way stays lost, ends after ten seconds', async () => {
  const { world, host, heard } = await connect();
  world.network.setFlowing(false);
  for (let i = 0; i < 10; i++) expect(host.send({ data: bytes(30_000), binary: true, id: i })).toBe(true);
  // Each message needs three pieces and so takes 30,000 + 3 × 20 = 30,060 bytes. Two are with the
  // browser, 60,120 bytes, and the other eight wait in the queue.
  expect(host.status()).toMatchObject({ queuedPackets: 8, bufferedBytes: 60_120 });
  world.clock.pass(9999);
  expect(reasonsOf(heard.host)).toEqual([]);
  world.clock.pass(1);
  expect(reasonsOf(heard.host)).toEqual(['RTC slow peer; snapshot required']);

  const lost = await connect();
  const [peer] = lost.world.network.peers;
  peer.setIce('disconnected');
  // Twice nine seconds are more than ten, but only the first nine were spent disconnected, and
  // reconnecting stopped that timer.
  lost.world.clock.pass(9000);
  peer.setIce('connected');
  lost.world.clock.pass(9000);
  expect(lost.heard.host).toEqual([]);
  peer.setIce('disconnected');
  lost.world.clock.pass(10_000);
  expect(reasonsOf(lost.heard.host)).toEqual(['RTC peer disconnected']);
});

test('waiting for the browser ends with the link, and a device that may not play opens none', async () => {
  const heard: Heard = [];
  const world = environment();
  const link = openLink(world, heard);
  const offer = link.offer('room');
  link.close('Gone');
  await expect(offer).rejects.toThrow('Gone');
  const stuck = openLink(world, heard);
  const never = stuck.offer('room');
  // The second link is still waiting for its offer to be created, so its peer can be changed
  // before the local description is set.
  Object.assign(world.network.peers[1], { setLocalDescription: () => new Promise(() => {}) });
  await settle();
  world.clock.pass(8000);
  await expect(never).rejects.toThrow('RTC local description timeout');
  const denied = openLink(world, heard, { permitted: () => false });
  await expect(denied.offer('room')).rejects.toThrow('Direct admission denied');
  // One list serves all three links, and each reports its end once, although closing and the
  // failing step both try to end the first.
  expect(reasonsOf(heard)).toEqual(['Gone', 'RTC local description timeout', 'Direct admission denied']);
});
