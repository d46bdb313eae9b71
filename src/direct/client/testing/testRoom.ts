/*
 * Runs rooms of several devices in one process, with the real room code over connections in
 * memory. Devices opened with `near` share a network and a clock, which the helpers need, since
 * they move the clock of one device for all. A test opens devices, joins them with openRoom and
 * goes on with enterBattle; until and pass let time go by between. Everything a room reports is
 * collected in its Device.
 */
import type { DirectRoom } from '../../directRoom';
import { matchKey } from '../../roomSettings';
import type { ResumeHelper } from '../resume/resumeHelper';
import { signSeat } from '../resume/seatProof';
import { createDirectRoom } from '../room/roomSession';
import type { BattleMessage, DirectRoomHandle, DirectRoomOptions } from '../room/roomTypes';
import { codecWorker, FakeWorker } from './fakeWorker';
import { RULES, settle, type TestEnvironment, testEnvironment } from './testEnvironment';

/** One device with its player, his room and all that he hears. */
export interface Device {
  name: string;
  world: TestEnvironment;
  room: DirectRoomHandle;
  heard: [string, unknown?][];
  packets: BattleMessage[];
  resume: ResumeHelper & { match: string; seat: unknown };
  /** Those that he has started, the last one last. */
  battles: FakeWorker[];
  /** A new room on the same device. */
  reopen(): void;
}

export const profileOf = (name: string) => ({ name, faction: 'usa' as const, factionIcon: '' });

/**
 * `options` is made once and closes over the device, so rooms that are reopened report to the same
 * lists and keep the same proofs.
 */
export function openDevice(name: string, near?: Device): Device {
  const world = testEnvironment(near?.world.network, near?.world.clock);
  const resume = testResume();
  const device = { name, world, resume, heard: [], packets: [], battles: [] } as unknown as Device;
  const note = (type: string) => (value?: unknown) => void device.heard.push([type, value]);
  const options: DirectRoomOptions = {
    environment: world,
    rules: RULES,
    permitted: () => true,
    codecWorker,
    authorityWorker() {
      const worker = fakeBattle();
      device.battles.push(worker);
      return worker as unknown as Worker;
    },
    decodeFrames: true,
    resume,
    listener: {
      closed: note('closed'),
      departure: note('departure'),
      activated: note('activated'),
      starting({ room }) {
        // Proofs and memory of a seat refer to this match, so it must be set as soon as the battle
        // starts.
        resume.match = matchKey(room);
        device.heard.push(['starting', room.id]);
      },
      packet: (packet) => void device.packets.push(packet),
    },
  };
  // What was heard is forgotten, while `battles` and `resume` remain, so a test can come back to a
  // battle. The earlier room isn't closed here.
  device.reopen = () => {
    device.room = createDirectRoom(options);
    device.heard.length = device.packets.length = 0;
  };
  device.reopen();
  return device;
}

/** The host's room, with guests in their order. */
export async function openRoom(host: Device, ...guests: Device[]): Promise<void> {
  let offer = await host.room.host(profileOf(host.name), {});
  // One after another, because an offer is answered by one guest. The next invitation waits until
  // he has his seat, and one is still open after the last guest.
  for (const guest of guests) {
    await host.room.accept(await guest.room.join(offer, profileOf(guest.name)));
    await until(() => guest.room.status().state === 'waiting', host.world);
    offer = await host.room.inviteNext();
  }
}

/** Lets time pass in small steps until something has happened. */
export async function until(check: () => boolean, { clock }: Pick<TestEnvironment, 'clock'>): Promise<void> {
  // At most 300 steps of 10 ms, thus 3 seconds of the test's time. What is already true costs none
  // of it.
  for (let i = 0; i < 300; i++) {
    await settle();
    if (check()) return;
    clock.pass(10);
  }
  throw new Error('It has not happened');
}

export async function pass(ms: number, { clock }: TestEnvironment): Promise<void> {
  // Goes in whole steps: 25 ms become 30. Work that is due settles before each step, and once more
  // after the last.
  for (let passed = 0; passed < ms; passed += 10) {
    await settle();
    clock.pass(10);
  }
  await settle();
}

/** Enters the battle on all devices, as their pages would. */
export async function enterBattle(...devices: Device[]): Promise<void> {
  const inState = (state: string) => () => devices.every(({ room }) => room.status().state === state);
  await until(inState('loading'), devices[0].world);
  // Reports the display as ready, which a page would do itself. All devices must be loading by
  // then.
  for (const { room } of devices) room.loaded();
  await until(inState('battle'), devices[0].world);
}

/** Proofs with a key of the device's own, and a memory that lasts as long as it. */
function testResume(): Device['resume'] {
  const algorithm = { name: 'ECDSA', namedCurve: 'P-256' };
  // The promise is handed on as it is, so a device can be opened without waiting. The private key
  // can't be exported.
  const keys = crypto.subtle.generateKey(algorithm, false, ['sign', 'verify']) as Promise<CryptoKeyPair>;
  // A missing host leaves an empty place in the text, so a seat remembered with a host isn't found
  // without one.
  const nameOf = (room: Pick<DirectRoom, 'id' | 'seed'>, player: string, host?: string) =>
    [matchKey(room), player, host].join();
  const resume: Device['resume'] = {
    match: '',
    seat: '',
    proof: (room) => signSeat(room, resume.match, keys),
    remember(room, player, host) {
      resume.seat = nameOf(room, player, host);
    },
    // Both must fit: the seat that was remembered and the match that started last. A new battle
    // thus makes the old seat unknown until it is remembered again.
    previous: (room, player, host) =>
      resume.seat === nameOf(room, player, host) && resume.match === matchKey(room),
    current: () => resume.match,
    header: async () => null,
    load: () => Promise.reject(new Error('none')),
  };
  return resume;
}

export interface FakeBattle extends FakeWorker {
  write(player: unknown, packet: object): void;
}

/** A battle that knows its protocol and nothing else. It confirms the commands that it gets. */
export function fakeBattle(): FakeBattle {
  const worker = new FakeWorker();
  const tell = (message: object, transfer?: ArrayBuffer[]) => worker.scope.postMessage(message, transfer);
  let last = 0;
  // Numbers run through the whole battle and not per player: a packet for one and then one for
  // another get 1 and 2. The buffer is transferred, so it can't be used here afterwards.
  const write = (player: unknown, packet: object) => {
    const data = new TextEncoder().encode(JSON.stringify(packet)).buffer;
    tell({ type: 'packet', player, id: ++last, binary: false, data }, [data]);
  };
  // Takes what the page posts. The cases don't exclude each other: a join with a request gets its
  // snapshot first and then the response.
  worker.scope.onmessage = ({ data }: { data: Record<string, string> }) => {
    const { type, player, text, request } = data;
    if (type === 'start') tell({ type: 'started', rules: RULES });
    if (type === 'join') write(player, { type: 'battle.snapshot', state: { seat: player } });
    // Only a command's text is parsed. Without a sequence, or with 0, it gets no confirmation.
    const { sequence } = type === 'command' ? JSON.parse(text) : {};
    if (sequence) write(player, { type: 'battle.ack', sequence });
    if (request) tell({ type: 'response', request, ok: true });
  };
  // Delivered in a microtask, so a page that sets its handler right after making the worker still
  // hears it.
  tell({ type: 'ready', rules: RULES, localFrames: true });
  return Object.assign(worker, { write });
}
