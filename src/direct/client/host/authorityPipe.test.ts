/*
 * Drives the pipe between a room and its battle worker with a fake worker and a clock moved by
 * hand. The tests play the worker's part: tell sends what it would say, answer confirms its last
 * request, and packet hands out output for a player. What the pipe passes on gathers in heard, and
 * what it asks of the worker in worker.told. Request numbers go up by one, so a test that answers
 * an older request has to name it.
 */
import { expect, test } from 'vitest';
import type { DirectRoom } from '../../directRoom';
import { FakeWorker } from '../testing/fakeWorker';
import { RULES, settle, testEnvironment } from '../testing/testEnvironment';
import { createAuthorityPipe } from './authorityPipe';
import type { AuthorityOptions } from './authorityTypes';

/**
 * The host sits in team 0 at slot 0, the guest in team 1 at slot 3.
 */
const roster = ['host', 'guest'].map((player, team) => ({
  player,
  team,
  slot: 3 * team,
  name: 'a',
  faction: 'usa',
}));
const ROOM = { id: 'room', seed: 1, settings: {}, version: 'v', digest: 'd', roster } as DirectRoom;
const HEADER = { room: ROOM, host: 'key', keys: { guest: 'other' } };

/**
 * Opens a pipe that has heard nothing from its worker yet. Fields in more replace the defaults,
 * which is how tests bring other seats or a room that can be saved.
 */
function openPipe(more: Partial<AuthorityOptions> = {}) {
  const world = testEnvironment();
  const worker = new FakeWorker();
  const heard: unknown[] = [];
  const pipe = createAuthorityPipe({
    worker: worker as unknown as Worker,
    rules: RULES,
    room: ROOM,
    localPlayer: 'host',
    remotePlayers: ['guest'],
    prepareOpening: true,
    localFrames: true,
    environment: world,
    listener: {
      ready: () => heard.push('ready'),
      // push returns the new length, which is above 0, so the listener accepts every packet and
      // still notes it.
      local: (packet) => heard.push(packet.id) > 0,
      remote: (player, packet) => heard.push([player, packet.id]) > 0,
      closed: (reason) => heard.push(reason),
    },
    ...more,
  });
  const tell = (data: object) => worker.onmessage?.({ data });
  /** Answers the last request. */
  const answer = () => tell({ type: 'response', request: worker.told.at(-1)?.request, ok: true });
  // Each packet holds 10 bytes, from which the totals in the backlog test follow.
  const packet = (id: number, player = 'guest') =>
    tell({ type: 'packet', id, player, binary: false, data: new ArrayBuffer(10) });
  return { world, worker, heard, pipe, tell, answer, packet };
}

type Pipe = ReturnType<typeof openPipe>;

/**
 * The three answers are for start and for the two joins. No packet was handed out in between, so
 * no join has to wait for a delivery. heard is emptied, and tests see just what comes after ready.
 */
function startBattle(more?: Partial<AuthorityOptions>): Pipe {
  const opened = openPipe(more);
  opened.tell({ type: 'ready', rules: RULES, localFrames: true });
  opened.tell({ type: 'started', rules: RULES });
  for (let i = 0; i < 3; i++) opened.answer();
  expect(opened.heard).toEqual(['ready']);
  opened.heard.length = 0;
  return opened;
}

const types = ({ worker }: Pipe) => worker.told.map(({ type }) => type);

test('players come into the battle one after another, each when the one before has seen it', async () => {
  const opened = openPipe();
  const { pipe, answer, packet, tell, heard } = opened;
  tell({ type: 'ready', rules: RULES, localFrames: true });
  expect(types(opened)).toEqual(['start']);
  tell({ type: 'started', rules: RULES });
  answer();
  // This packet is for the host and not yet delivered, so the answer to his join isn't enough: the
  // guest's join waits for delivered(4).
  packet(4, 'host');
  answer();
  expect([types(opened), pipe.activate()]).toEqual([['start', 'join'], false]);
  pipe.delivered(4);
  expect(types(opened)).toEqual(['start', 'join', 'delivered', 'join']);
  // Named by number, because the guest's join has become the last request and answer would confirm
  // that one.
  tell({ type: 'response', request: 3, ok: true });
  packet(5);
  answer();
  pipe.delivered(5);
  expect(heard).toEqual([4, ['guest', 5], 'ready']);
  tell({ type: 'response', request: 5, ok: true });
  packet(7);
  // activate says true once. The request itself is held back while packet 7 is on its way and goes
  // out after its delivery.
  expect([pipe.activate(), pipe.activate()]).toEqual([true, false]);
  expect(types(opened).at(-1)).toBe('delivered');
  pipe.delivered(7);
  expect(types(opened).at(-1)).toBe('activate');
});

test('commands reach the battle at an even pace, and those of nobody never', () => {
  const { world, pipe, worker, answer } = startBattle();
  const commands = () => worker.told.filter(({ type }) => type === 'command').map(({ text }) => text);
  // The host is no remote player, so his name is refused on this way just like a stranger's.
  expect(pipe.remoteCommand('x', 'host')).toBe(false);
  expect(pipe.remoteCommand('x', 'stranger')).toBe(false);
  for (const text of ['1', '2']) pipe.remoteCommand(text, 'guest');
  pipe.localCommand('3');
  answer();
  // The guest's second command waits until 50 ms after his first: at 49 it is still held. The
  // host's command then follows as soon as the second is answered, with no more time passing.
  world.clock.pass(49);
  expect(commands()).toEqual(['1']);
  world.clock.pass(1);
  expect(commands()).toEqual(['1', '2']);
  answer();
  expect(commands()).toEqual(['1', '2', '3']);
});

test('a battle that breaks its word, or falls behind, is closed with the reason', () => {
  // The last two differ in what they exceed: 32769 x are one character too many, while 32768 é
  // pass that limit but take 65536 bytes in UTF-8. The type constructor must not be found as an
  // inherited name.
  const faults: [string, (pipe: Pipe) => void][] = [
    ['Direct authority request failed: no', ({ tell }) => tell({ type: 'response', ok: false, error: 'no' })],
    ['Direct authority response mismatch', ({ tell }) => tell({ type: 'response', ok: true, request: 99 })],
    [
      'Direct seat disconnected: command-rate-exceeded',
      ({ tell }) => tell({ type: 'disconnected', reason: 'command-rate-exceeded' }),
    ],
    ['Invalid direct authority output', ({ tell }) => tell({ type: 'constructor' })],
    ['Invalid direct authority output', ({ packet }) => packet(9, 'stranger')],
    ['Direct authority worker failed', ({ worker }) => worker.onerror?.(null)],
    ['Direct command limit', ({ pipe }) => pipe.localCommand('x'.repeat(32_769))],
    ['Direct command backlog', ({ pipe }) => pipe.localCommand('é'.repeat(32_768))],
  ];
  for (const [reason, fault] of faults) {
    const opened = startBattle();
    fault(opened);
    expect(opened.heard.at(-1), reason).toBe(reason);
    // Whatever the fault, the worker is ended and no timer stays behind.
    expect([opened.worker.terminated, opened.pipe.status().timers]).toEqual([true, 0]);
  }
  // 64 packets of 10 bytes may wait for delivery, 640 bytes in all; one more closes the pipe.
  const full = startBattle();
  for (let id = 1; id <= 64; id++) full.packet(id);
  expect(full.pipe.status()).toMatchObject({ pendingPackets: 64, pendingBytes: 640 });
  full.packet(65);
  expect(full.heard.at(-1)).toBe('Direct authority output backlog');
  // A single packet that stays undelivered for 10 seconds is enough to close it.
  const slow = startBattle();
  slow.packet(1);
  slow.world.clock.pass(10_000);
  expect(slow.heard.at(-1)).toBe('Direct authority slow peer; snapshot required');
  // Nobody, the same player twice, and one who isn't in the roster.
  for (const remotePlayers of [[], ['guest', 'guest'], ['stranger']])
    expect(() => openPipe({ remotePlayers })).toThrow('Trusted direct authority seats required');
});

test('a battle that can go on later is saved before its worker ends; a finished one just ends', async () => {
  // The saveHeader is what makes the battle one that can go on later. Its worker has to live on
  // after close until it says closed, or the saving would be cut off.
  const running = startBattle({ room: { ...ROOM, saveHeader: HEADER } });
  running.pipe.checkpoint();
  running.pipe.close();
  await settle();
  expect([types(running).slice(-2), running.worker.terminated]).toEqual([
    ['checkpoint', 'closeAndSave'],
    false,
  ]);
  running.tell({ type: 'closed' });
  expect(running.worker.terminated).toBe(true);

  // A worker that never confirms the saving is ended after 2 seconds.
  const silent = startBattle({ room: { ...ROOM, saveHeader: HEADER } });
  silent.pipe.close();
  silent.world.clock.pass(2000);
  expect(silent.worker.terminated).toBe(true);

  // Once finished, the battle allows a rematch, and close ends the worker at once in spite of the
  // saveHeader.
  const over = startBattle({ room: { ...ROOM, saveHeader: HEADER } });
  expect(over.pipe.status().canRematch).toBe(false);
  over.tell({ type: 'finished' });
  expect(over.pipe.status().canRematch).toBe(true);
  over.pipe.close();
  expect([over.worker.terminated, types(over).includes('closeAndSave')]).toEqual([true, false]);
});
