import { once } from 'node:events';
import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type ClientOptions, WebSocket } from 'ws';
import { surrender } from '../../src/battle/match/matchResult';
import { type CreateBattle, createBattle } from '../../src/direct/authority/battleSession';
import type { BattleSession } from '../../src/direct/authority/session';
import type { BattleState } from '../../src/records/battleTypes';
import type { Packet } from '../../src/records/orderPackets';
import { listenLocally } from '../listenLocally';
import { createPackageServer } from '../packageServer';
import type { AccessTicket } from './tickets';
import { createWorldServer, type WorldSeat, type WorldServer } from './worldServer';

const SEATS = [
  { player: 'ann', team: 0, name: 'Ann', faction: 'china' },
  { player: 'ben', team: 1, name: 'Ben', faction: 'random' },
] as const;

let world: WorldServer;
let server: Server;
/** The battle that was started last, and what runs it: here it moves only when it is told to. */
let session: BattleSession;
let s: BattleState;

const create: CreateBattle = (model, context, options) => {
  const start: typeof model.network.start = (...battle) => {
    s = model.network.start(...battle);
    return s;
  };
  const network = { ...model.network, start };
  session = createBattle({ ...model, network }, context, { ...options, manual: true });
  return session;
};

beforeEach(async () => {
  world = createWorldServer(create);
  server = createPackageServer('.', undefined, world);
  await listenLocally(server, 0);
  world.start({ id: 'room', seats: SEATS });
});

afterEach(() => {
  vi.restoreAllMocks();
  world.dispose();
  server.close();
});

interface Page {
  socket: WebSocket;
  packets: Packet[];
  closed: Promise<number>;
  send(packet: Packet): void;
  /** Waits for a packet that came since the last look, and takes all up to it. */
  next(type: string): Promise<Packet>;
}

async function openPage({ roomPath, token }: AccessTicket, options: ClientOptions = {}): Promise<Page> {
  const { port } = server.address() as AddressInfo;
  const socket = new WebSocket(
    `ws://127.0.0.1:${port}${roomPath}`,
    ['orv.room.v1', `auth.${token}`],
    options,
  );
  const packets: Packet[] = [];
  socket.on('message', (data) => packets.push(JSON.parse(data.toString())));
  await once(socket, 'open');
  const closed = once(socket, 'close').then(([code]) => code as number);
  return {
    socket,
    packets,
    closed,
    send: (packet) => socket.send(JSON.stringify(packet)),
    async next(type) {
      let at = -1;
      await expect.poll(() => (at = packets.findIndex((packet) => packet.type === type))).toBeGreaterThan(-1);
      return packets.splice(0, at + 1)[at];
    },
  };
}

const enter = (player: string) => openPage(world.ticket('room', player));
const again = (player: string, seats: readonly WorldSeat[] = SEATS) => world.rematch('room', player, seats);
const deploy = (sequence: number) => ({ type: 'battle.deploy', sequence, x: 1500, y: 1000 });

/** The left side gives up. */
function decide(): void {
  surrender(s);
  session.advance(0);
}

test('a page hears first where its commands go on, then sees the battle from its own side', async () => {
  const ben = await enter('ben');
  await expect.poll(() => ben.packets.map(({ type }) => type)).toContain('battle.presence');
  expect(ben.packets.slice(0, 2)).toMatchObject([
    { type: 'room.welcome', lastCommandSequence: 0 },
    { type: 'battle.snapshot', state: { playerName: 'Ben', network: { player: 'ben', team: 1 } } },
  ]);
});

test('a command is carried out once, also when its page has lost the answer', async () => {
  world.start({ id: 'room', seats: SEATS, settings: { count: 3 } });
  const first = await enter('ann');
  first.send(deploy(1));
  expect(await first.next('battle.ack')).toEqual({ type: 'battle.ack', sequence: 1 });
  first.socket.terminate();

  const second = await enter('ann');
  expect(await second.next('room.welcome')).toMatchObject({ lastCommandSequence: 1 });
  second.send(deploy(1));
  second.send(deploy(2));
  await second.next('battle.ack');
  expect(await second.next('battle.ack')).toMatchObject({ sequence: 2 });
  // On a busy machine he may still be reading his view, and gets no frame meanwhile.
  const advancing = setInterval(() => session.advance(0), 100);
  expect(await second.next('battle.frame')).toMatchObject({ networkOpening: { submitted: 2 } });
  clearInterval(advancing);
});

test('a refused command is answered with its reason, and does not come back', async () => {
  const ann = await enter('ann');
  ann.send({ type: 'battle.recon', sequence: 1, x: 1500, y: 1000 });
  ann.send({ type: 'battle.deploy', sequence: 2, x: 'left' });
  expect(await ann.next('battle.notice')).toMatchObject({ message: '请先点击地图布置首次出兵目的地' });
  expect(await ann.next('battle.notice')).toMatchObject({ message: '指令未被接受' });
  ann.send(deploy(3));
  await ann.next('battle.ack');
  expect(session.lastSequence('ann')).toBe(1);
  ann.socket.terminate();
  expect(await (await enter('ann')).next('room.welcome')).toMatchObject({ lastCommandSequence: 3 });
});

test.each(['{', `{"type":"battle.ping","at":${'['.repeat(7000)}${']'.repeat(7000)}}`])(
  'what a page says wrongly ends its own line only',
  async (text) => {
    const [ann, ben] = [await enter('ann'), await enter('ben')];
    ann.socket.send(text);
    expect(await ann.closed).toBe(1011);
    ben.send({ type: 'battle.ping', at: 5 });
    expect(await ben.next('battle.pong')).toMatchObject({ at: 5 });
  },
);

test('an order that comes after the end leaves the result alone, which can still be seen later', async () => {
  const ann = await enter('ann');
  decide();
  expect(await ann.next('battle.frame')).toMatchObject({ result: { outcome: 'defeat' } });
  ann.send({ type: 'battle.surrender', sequence: 1 });
  expect(await ann.next('battle.ack')).toMatchObject({ sequence: 1 });
  expect(ann.packets).toEqual([]);
  expect(await (await enter('ben')).next('battle.snapshot')).toMatchObject({
    state: { result: { outcome: 'victory' } },
  });
});

test('a second window of a player takes his seat over, and the first one hears that it must not return', async () => {
  const first = await enter('ann');
  const second = await enter('ann');
  expect(await first.closed).toBe(4001);
  second.send(deploy(1));
  expect(await second.next('battle.ack')).toMatchObject({ sequence: 1 });
  world.close('room');
  expect(await second.closed).toBe(4002);
});

test('nobody comes in without a ticket of his own, from another site, or twice with the same', async () => {
  const ticket = world.ticket('room', 'ann');
  await expect(openPage(ticket, { origin: 'http://example.org' })).rejects.toThrow('403');
  await openPage(ticket);
  await expect(openPage(ticket)).rejects.toThrow('401');
  expect(() => world.ticket('room', 'eve')).toThrow(expect.objectContaining({ status: 403 }));
  expect(() => world.ticket('other', 'ann')).toThrow(expect.objectContaining({ status: 409 }));
});

test('whoever fights in a battle or has fought sees only his own side of it until it is over', async () => {
  const eve = { player: 'eve', team: 1, name: 'Eve', faction: 'china' } as const;
  const ticket = world.ticket('room', 'eve', true);
  const watching = await openPage(world.ticket('room', 'eve', true));
  const ben = await enter('ben');
  world.changeSeats('room', [SEATS[0], eve]);
  await expect(openPage(ticket)).rejects.toThrow('401');
  await expect
    .poll(() => watching.packets.findLast(({ type }) => type === 'battle.snapshot'))
    .toMatchObject({ state: { network: { spectator: false, team: 1 } } });
  expect(await ben.closed).toBe(4002);
  for (const player of ['ann', 'ben', 'eve'])
    expect(() => world.ticket('room', player, true)).toThrow(expect.objectContaining({ status: 409 }));
  decide();
  expect(world.ticket('room', 'ben', true)).toMatchObject({ spectator: true });
});

/** Both have chosen their first goals, somebody watches them, and they come and go. */
async function comeAndGo(story: string): Promise<void> {
  await openPage(world.ticket('room', 'eve', true));
  const pages = new Map([
    ['ann', await enter('ann')],
    ['ben', await enter('ben')],
  ]);
  const now = performance.now.bind(performance);
  vi.spyOn(performance, 'now').mockImplementation(() => now() + 6000);
  for (const step of story.split(', ')) {
    const [player, deed] = step.split(' ');
    if (deed === 'enters') pages.set(player, await enter(player));
    else pages.get(player)?.socket.close(deed === 'leaves' ? 4004 : undefined);
    if (deed !== 'enters') await expect.poll(() => world.absence('room', player)).toBeGreaterThan(0);
  }
}

test.each([
  ['is lost for the first one when all have left it for good', 'ben leaves, ann leaves', '', 'victory'],
  [
    'is lost for whoever has left it for good when the other is gone',
    'ann leaves, ben closes',
    'ben',
    'defeat',
  ],
  ['goes on while somebody may come back', 'ann leaves, ben closes', '', undefined],
  ['waits when nobody has left it for good', 'ann closes, ben closes', 'ann ben', undefined],
  ['waits when he has been back', 'ann leaves, ben closes, ann enters, ann closes', 'ann ben', undefined],
])('a battle without players %s', async (_, story, gone, outcome) => {
  await comeAndGo(story);
  world.endDeserted((player) => gone.includes(player));
  expect([session.getResult()?.outcome, world.isFought('room')]).toEqual([outcome, !outcome]);
});

test('a battle that a fault has stopped is closed when all have left it, and holds up nobody else', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await comeAndGo('ann leaves, ben leaves');
  Object.assign(s, { bases: [] });
  world.endDeserted(() => false);
  expect(world.isFought('room')).toBe(false);
});

test('a player has half a minute to come to his seat', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const missed = vi.fn();
  world.start({ id: 'room', seats: SEATS, missed });
  await enter('ann');
  vi.advanceTimersByTime(31_000);
  expect(missed.mock.calls).toEqual([['ben']]);
  vi.useRealTimers();
});

test('the same players fight once more as soon as all of them want to, and those who watch come along', async () => {
  const waiting = await openPage(world.ticket('room', 'ann'));
  const watching = await openPage(world.ticket('room', 'eve', true));
  expect(again('ann')).toMatchObject({ roomPath: '/world/room' });
  const decided = s;
  decide();
  expect(again('ann')).toEqual({ pending: true, players: 2, ready: 1 });
  expect(again('ben')).toMatchObject({ roomPath: '/world/room' });
  expect(again('ann')).toMatchObject({ roomPath: '/world/room' });
  expect(s).not.toBe(decided);
  expect(world.isFought('room')).toBe(true);
  expect(await watching.closed).toBe(4003);
  expect(waiting.socket.readyState).toBe(WebSocket.OPEN);
  waiting.socket.terminate();
});

test('who still looks at the last battle is taken to the next one of his room, and nobody else', async () => {
  const [ann, ben] = [await enter('ann'), await enter('ben')];
  decide();
  world.start({ id: 'room', seats: SEATS.slice(0, 1) });
  expect([await ann.closed, await ben.closed]).toEqual([4003, 4002]);
});

test('nobody waits for a player who has left, who sits in the room now comes along, and alone nobody begins', async () => {
  const [eve, dan] = ['eve', 'dan'].map((player) => ({ ...SEATS[1], player }));
  world.start({ id: 'room', seats: [...SEATS, eve] });
  await enter('ann');
  await enter('ben');
  decide();
  const later = performance.now() + 11_000;
  vi.spyOn(performance, 'now').mockReturnValue(later);
  expect(() => again('ann', [SEATS[0], eve, dan])).toThrow(expect.objectContaining({ status: 409 }));
  const seats = [...SEATS, dan];
  expect(again('ann', seats)).toEqual({ pending: true, players: 2, ready: 1 });
  expect(again('ben', seats)).toMatchObject({ roomPath: '/world/room' });
  expect(world.ticket('room', 'dan')).toMatchObject({ roomPath: '/world/room' });
});
