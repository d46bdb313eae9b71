/*
 * Runs codec pipes against fake workers and a clock that the tests move by hand, collecting in
 * arrays what a pipe hands to its listener. The first test carries frames from a host's pipe to a
 * guest's and reports their delivery back, as a link would. The others mostly feed a pipe, its
 * worker or inflate something that must be refused, and compare the reasons. Deadlines follow the
 * shared world's clock, while until waits in real time.
 */
import { deflateSync } from 'node:zlib';
import { expect, test, vi } from 'vitest';
import { utf8 } from '../../../network/wire/wireText';
import type { LinkMessage } from '../link/sendQueue';
import { codecWorker, type FakeWorker } from '../testing/fakeWorker';
import { settle, testEnvironment } from '../testing/testEnvironment';
import { compressedCodecFrame, plainCodecFrame, readCodecFrame } from './codecFrame';
import { type CodecOptions, type CodecPipe, createCodecPipe, type DecodedMessage } from './codecPipe';
import { inflate } from './compression';

interface End {
  pipe: CodecPipe;
  worker: FakeWorker;
  frames: LinkMessage[];
  messages: DecodedMessage[];
  sent: unknown[];
  closed: string[];
}

const world = testEnvironment();

function openPipe(hostSide: boolean, more: Partial<CodecOptions> = {}): End {
  const worker = codecWorker();
  // The listener writes into these arrays, so they must exist before the pipe does.
  const end = { worker, frames: [], messages: [], sent: [], closed: [] } as unknown as End;
  end.pipe = createCodecPipe({
    worker,
    hostSide,
    environment: world,
    listener: {
      // push answers the new length, at least 1, so the frame counts as taken; anything but true
      // would close the pipe.
      encode: (frame) => end.frames.push(frame) > 0,
      message: (message) => void end.messages.push(message),
      sent: (id) => void end.sent.push(id),
      closed: (reason) => void end.closed.push(reason),
    },
    ...more,
  });
  return end;
}

const text = (length: number) => utf8('a'.repeat(length));
const until = (check: () => boolean) => vi.waitUntil(check, { timeout: 20_000 });

test('messages arrive as they were sent and in their order, the long ones compressed in the worker', async () => {
  const host = openPipe(true);
  const guest = openPipe(false);
  const sizes = [1023, 500_000, 1024, 5];
  // The sizes lie around the limit of 1024: 1023 and 5 are framed on the page, 500,000 and 1024 in
  // the worker, and the 5 must still wait its turn. Negative ids can't be mistaken for the pipe's
  // job numbers, which count up from 1.
  for (const size of sizes) expect(host.pipe.send({ data: text(size), binary: false, id: -size })).toBe(true);
  await until(() => host.frames.length === sizes.length);
  expect(host.worker.told.map(({ type }) => type)).toEqual(['init', 'encode', 'encode']);
  expect(host.frames.map(({ data }) => readCodecFrame(data, false).compressed)).toEqual([
    false,
    true,
    true,
    false,
  ]);
  for (const frame of host.frames) {
    guest.pipe.receive(frame);
    // A frame carries the pipe's job number, and delivered needs that one; the listener then hears
    // the sender's own id.
    host.pipe.delivered(frame.id);
  }
  expect(host.sent).toEqual([-1023, -500_000, -1024, -5]);
  await until(() => guest.messages.length === sizes.length);
  expect(guest.messages.map(({ data }) => data?.length)).toEqual(sizes);
  expect(guest.messages.every(({ data }) => data?.every((byte) => byte === 97))).toBe(true);
  expect(host.pipe.status()).toMatchObject({ pendingPackets: 0, sendBytes: 0, timers: 0 });
  const { rawSent, wireSent } = host.pipe.status().metrics;
  expect([rawSent, wireSent < 5000]).toEqual([502_052, true]);

  // A guest's commands never wait for what he receives.
  guest.pipe.receive(host.frames[1]);
  // The longest message a guest may send. It is far above 1024 and still framed on the page,
  // because sending is a guest's primary queue.
  guest.pipe.send({ data: text(32_768), binary: false });
  await settle();
  expect(readCodecFrame(guest.frames[0].data, false).compressed).toBe(false);
  expect([...host.closed, ...guest.closed]).toEqual([]);
});

test('a guest gets packets read, the last ones after the line has ended, and every fault in them ends only the link', async () => {
  const guest = openPipe(false, { decodeFrames: true });
  const packet = utf8('{"type":"battle.notice","message":"你好"}');
  guest.pipe.receive({ data: plainCodecFrame(packet, false), binary: false });
  await until(() => guest.messages.length === 1);
  expect(guest.messages[0]).toMatchObject({
    value: { type: 'battle.notice', message: '你好' },
    size: packet.length,
  });
  const other = openPipe(false, { decodeFrames: true });
  other.pipe.receive({ data: plainCodecFrame(packet, false), binary: false });
  // The packet is still unread here, so the pipe must hand it on before it closes.
  other.pipe.end('gone');
  await until(() => other.closed.length > 0);
  expect([other.messages.length, other.closed]).toEqual([1, ['gone']]);
  guest.pipe.receive({ data: plainCodecFrame(utf8('{"type":5}'), false), binary: false });
  await until(() => guest.closed.length > 0);
  expect(guest.closed).toEqual(['Direct codec decoded output mismatch']);
});

test('a few bytes that hold a gigabyte cost neither memory nor time', async () => {
  const bomb = new Uint8Array(deflateSync(Buffer.alloc(200_000_000)));
  await expect(inflate(bomb, 2_000_000)).rejects.toThrow('Direct codec inflated size mismatch');
  // A stream shorter than announced fails like a longer one, and so does one cut off after 8
  // bytes.
  const small = new Uint8Array(deflateSync(Buffer.alloc(1000)));
  await expect(inflate(small, 1001)).rejects.toThrow('Direct codec inflated size mismatch');
  await expect(inflate(small.subarray(0, 8), 1000)).rejects.toThrow();
  expect(await inflate(small, 1000)).toHaveLength(1000);
});

test('whatever breaks the rules closes the pipe with its reason', async () => {
  // The third item is the side, a guest if left out. Each fault strikes while the pipe is still
  // starting, so 64 one-byte sends stay queued and the 65th is one too many.
  const broken: [string, (end: End) => void, boolean?][] = [
    ['Direct codec packet limit', ({ pipe }) => pipe.send({ data: text(32_769), binary: false })],
    ['Binary direct command forbidden', ({ pipe }) => pipe.send({ data: text(9), binary: true })],
    [
      'Binary direct command forbidden',
      ({ pipe }) => pipe.receive({ data: plainCodecFrame(text(9), true), binary: true }),
      true,
    ],
    [
      'Direct codec frame boundary',
      ({ pipe }) => pipe.receive({ data: compressedCodecFrame(text(9), 9, false), binary: false }),
    ],
    [
      'Direct codec backlog; snapshot required',
      ({ pipe }) => {
        for (let i = 0; i < 65; i++) pipe.send({ data: text(1), binary: false });
      },
    ],
    ['Direct codec delivery mismatch', ({ pipe }) => pipe.delivered(1)],
    ['Direct codec worker failed', ({ worker }) => worker.onerror?.(null)],
    ['Direct codec handshake mismatch', ({ worker }) => worker.onmessage?.({ data: { type: 'ready' } })],
    ['Direct codec slow peer; snapshot required', () => world.clock.pass(10_000)],
  ];
  for (const [reason, breakIt, hostSide = false] of broken) {
    const end = openPipe(hostSide);
    breakIt(end);
    expect(end.closed, reason).toEqual([reason]);
    expect([end.worker.terminated, end.pipe.send({ data: text(1), binary: false })]).toEqual([true, false]);
  }
  // Nobody reports this frame as delivered, so its job stays pending until its 10,000 ms are over.
  const late = openPipe(true);
  late.pipe.send({ data: text(9), binary: false });
  await settle();
  world.clock.pass(10_000);
  expect(late.closed).toEqual(['Direct codec slow peer; snapshot required']);
  const other = openPipe(true);
  other.pipe.send({ data: text(2000), binary: true });
  await until(() => other.worker.told.length === 2);
  // Request 1 is the number the worker was given; the binary flag differs from the job's, and that
  // is checked before the data.
  other.worker.onmessage?.({ data: { type: 'result', request: 1, binary: false, data: new ArrayBuffer(9) } });
  expect(other.closed).toEqual(['Direct codec response mismatch']);
});
