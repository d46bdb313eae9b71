/*
 * Plays three scenes between two players and compares what one of them is sent, written in seven
 * forms. Each frame goes through a timed chain of encoding, packing, unpacking and decoding, and
 * then through every form, which adds to its own byte count. Encoders and the deflate stream live
 * as long as their form, so frames have to reach them in order and one at a time. The times are
 * summed up scene by scene, the sizes in one table at the end.
 */
import { constants, createDeflateRaw } from 'node:zlib';
import { openedRoom } from '../src/direct/authority/testing/seatedBattle';
import { createPoseSampler } from '../src/direct/poseSampler';
import { pack } from '../src/network/wire/battlePack';
import type { BattleFrame, BattlePacket } from '../src/network/wire/battlePackets';
import type { CompactFrame } from '../src/network/wire/compactFrame';
import { createDecoder } from '../src/network/wire/frameDecoder';
import { createEncoder } from '../src/network/wire/frameEncoder';
import { createFrameRounding } from '../src/network/wire/frameRounding';
import { unpack } from '../src/network/wire/wireModule';
import type { EraChoice } from '../src/records/battleTypes';
import { summarise } from './measure';

/** `begin` and `end` in seconds. */
interface Scene {
  name: string;
  era: EraChoice;
  begin: number;
  end: number;
}

const SCENES: Scene[] = [
  { name: 'march', era: '1970', begin: 0, end: 20 },
  { name: 'battle, 1970', era: '1970', begin: 50, end: 90 },
  { name: 'battle, 2030', era: '2030', begin: 50, end: 90 },
];

interface Filter {
  process(packet: BattlePacket): BattlePacket;
}

/** One way of writing to a player, and the bytes that it took. */
interface Form {
  name: string;
  write(frame: BattleFrame): number | Promise<number>;
  bytes: number;
}

/** Two players with five regiments each: what one of them receives in a second, by the form in which it is written. */
export async function bench(): Promise<void> {
  const columns: string[][] = [];
  for (const scene of SCENES) {
    // Fresh for each scene, so that neither byte counts nor compression contexts carry over from
    // the last one.
    const forms = allForms();
    const times: Times = { encode: [], pack: [], unpack: [], decode: [] };
    const { frames, actors } = await play(scene, forms, codec(times));
    for (const [step, taken] of Object.entries(times)) summarise(`${scene.name}: ${step} a frame`, taken);
    // Bytes per frame times frames per second: 4,096,000 bytes in 400 frames are 10,240 a frame,
    // or 100 KiB a second.
    const perSecond = forms.map(({ bytes }) => ((FRAMES_PER_SECOND * bytes) / frames / 1024).toFixed(0));
    columns.push([`${scene.name}, ${actors} actors`, ...perSecond]);
  }
  // Row i of the names has to match row i of each column: a heading first, then the forms in the
  // order of `allForms`, which is called here for their names alone.
  const names = ['KiB a second for one player', ...allForms().map(({ name }) => name)];
  for (const [i, name] of names.entries()) {
    console.log(name.padEnd(52), ...columns.map((column) => column[i].padStart(24)));
  }
}

const FRAMES_PER_SECOND = 10;

async function play({ era, begin, end }: Scene, forms: Form[], each: (frame: BattleFrame) => void) {
  const { s, session, mail } = openedRoom({
    left: 'a',
    right: 'b',
    settings: { count: 5, ownEra: era, enemyEra: era },
    options: { framesFollowSnapshot: true },
  });
  const actors = s.actorIndex.size;
  // Skips to the beginning in strides of 10 s, so `begin` should be a multiple of ten: 45 would
  // start at 50.
  for (let time = 0; time < begin; time += 10) session.advance(10);
  let frames = 0;
  // A battle decided early ends the scene. The average still holds, as it is taken over the frames
  // that came.
  while (s.elapsed < end && !s.result) {
    session.advance(1 / FRAMES_PER_SECOND);
    // The other player's mail is fetched and dropped; the sizes are those of one receiver.
    mail('b');
    for (const packet of mail('a')) {
      if (packet.type !== 'battle.frame') continue;
      frames++;
      each(packet);
      // Waiting for each form before the next frame keeps a deflate stream from mixing the bytes
      // of two frames.
      for (const form of forms) form.bytes += await form.write(packet);
    }
  }
  return { frames, actors };
}

function allForms(): Form[] {
  const compact = createEncoder();
  const packed = createEncoder();
  return [
    { name: 'whole frames as text', write: (frame) => JSON.stringify(frame).length, bytes: 0 },
    { name: 'compact, as text', write: (frame) => JSON.stringify(compact.encode(frame)).length, bytes: 0 },
    { name: 'compact and packed', write: (frame) => pack(packed.encode(frame)).length, bytes: 0 },
    deflated('… deflated, one context for the whole connection'),
    deflated('… and 5 poses a second', createPoseSampler()),
    deflated('rounded, deflated', createFrameRounding()),
    deflated(
      'rounded, 5 poses, display twice a second',
      createFrameRounding(),
      createPoseSampler(),
      slowDisplay(),
    ),
  ];
}

/**
 * The filters run from left to right before the encoder; without any, the frame goes in as it is.
 */
function deflated(name: string, ...filters: Filter[]): Form {
  const encoder = createEncoder();
  const line = createDeflateRaw();
  let sent = 0;
  // Compressed output arrives through this listener, so a frame's size is the growth of `sent`
  // across its write and flush.
  line.on('data', ({ length }: Buffer) => {
    sent += length;
  });
  const write = async (frame: BattleFrame) => {
    const before = sent;
    const packet = filters.reduce<BattlePacket>((last, filter) => filter.process(last), frame);
    line.write(pack(encoder.encode(packet) as BattleFrame | CompactFrame));
    // The flush brings out what the compressor still holds back, which would otherwise be counted
    // for a later frame. A sync flush keeps the context, so later frames can refer to earlier
    // ones.
    await new Promise<void>((resolve) => line.flush(constants.Z_SYNC_FLUSH, resolve));
    return sent - before;
  };
  return { name, write, bytes: 0 };
}

/** Sends the same display five times. */
function slowDisplay(): Filter {
  let frames = 0;
  let display: BattleFrame['display'];
  return {
    process(packet) {
      if (packet.type !== 'battle.frame') return packet;
      // Frames 0, 5, 10 and so on bring a new display, which at ten frames a second makes two.
      if (frames++ % 5 === 0) display = packet.display;
      // A copy, because the other forms are given the same packet and must find its own display
      // there.
      return { ...packet, display };
    },
  };
}

type Times = Record<'encode' | 'pack' | 'unpack' | 'decode', number[]>;

/** Both ends of a line. */
function codec(times: Times): (frame: BattleFrame) => void {
  // One encoder and one decoder for the whole scene: the decoder gets each frame that the encoder
  // wrote, in the same order.
  const encoder = createEncoder();
  const decoder = createDecoder();
  return (frame) => {
    const compact = timed(times.encode, () => encoder.encode(frame));
    const message = timed(times.pack, () => pack(compact));
    // A message may be text or binary, and each kind has its own way back.
    const packet = timed(times.unpack, () =>
      typeof message === 'string' ? JSON.parse(message) : unpack(message),
    );
    timed(times.decode, () => decoder.decode(packet));
  };
}

/**
 * Hands on the result so that the steps can be chained; work that throws leaves no time behind.
 */
function timed<Result>(times: number[], work: () => Result): Result {
  const start = performance.now();
  const result = work();
  times.push(performance.now() - start);
  return result;
}
