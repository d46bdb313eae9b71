/*
 * Lets several room voices talk to each other without a network or a microphone. Each speaker gets
 * a fake environment that notes the connections and players made for him, and a sender that puts a
 * signal into the receiver's `heard` list and hands it over in a microtask. The tests switch
 * voices on, feed in signals by hand and move the clock, then compare states and numbers of
 * connections. A speaker must be switched on and settled before his session can be read from what
 * another has heard.
 */
import { expect, test } from 'vitest';
import { settle, type TestEnvironment, testEnvironment } from '../testing/testEnvironment';
import { createRoomVoice, type RoomVoice } from './roomVoice';
import type { VoiceSignal } from './voicePeer';

/** A connection for voices: two that have each other's descriptions are connected. */
class FakeVoice {
  connectionState = 'new';
  localDescription: RTCSessionDescriptionInit | null = null;
  remoteDescription: RTCSessionDescriptionInit | null = null;
  candidates: unknown[] = [];
  onconnectionstatechange: (() => void) | null = null;
  closed = false;
  addTrack() {}
  /**
   * Exactly one line starts with `m=` and it is for audio, since the receiver ignores a
   * description with more or other media.
   */
  createOffer = async () => ({ type: 'offer', sdp: 'v=0\r\nm=audio 9 x\r\n' });
  createAnswer = async () => ({ type: 'answer', sdp: 'v=0\r\nm=audio 9 x\r\n' });
  async setLocalDescription(description: RTCSessionDescriptionInit) {
    this.localDescription = description;
    this.check();
  }
  async setRemoteDescription(description: RTCSessionDescriptionInit) {
    this.remoteDescription = description;
    this.check();
  }
  async addIceCandidate(candidate: unknown) {
    this.candidates.push(candidate);
  }
  close() {
    this.closed = true;
  }
  /**
   * Runs after either description is set, so their order doesn't matter: the offering side has its
   * local one first, the answering side its remote one.
   */
  private check() {
    if (!this.localDescription || !this.remoteDescription) return;
    this.connectionState = 'connected';
    this.onconnectionstatechange?.();
  }
}

interface Speaker {
  name: string;
  voice: RoomVoice;
  made: FakeVoice[];
  players: { removed: boolean; muted?: boolean }[];
  world: TestEnvironment;
  heard: [string, VoiceSignal][];
}

function openRoom(...names: string[]): Speaker[] {
  const speakers: Speaker[] = [];
  for (const name of names) {
    const made: FakeVoice[] = [];
    const players: Speaker['players'] = [];
    const world: TestEnvironment = Object.assign(testEnvironment(), {
      // `push` returns the new length, so one less is the index of the connection just added.
      createPeer: () => made[made.push(new FakeVoice()) - 1] as unknown as RTCPeerConnection,
      createPlayer() {
        const player = { removed: false, remove: () => void Object.assign(player, { removed: true }) };
        players.push(player);
        return player as unknown as HTMLAudioElement;
      },
      openMicrophone: async () => {
        const tracks = [{ stop() {} }];
        return { getTracks: () => tracks, getAudioTracks: () => tracks } as unknown as MediaStream;
      },
    });
    const heard: Speaker['heard'] = [];
    const send = (to: string, signal: VoiceSignal) => {
      const other = speakers.find((one) => one.name === to);
      other?.heard.push([name, signal]);
      queueMicrotask(() => other?.voice.receive(name, structuredClone(signal)));
    };
    const voice = createRoomVoice(world, [], send, () => {});
    speakers.push({ name, voice, made, players, world, heard });
  }
  for (const { name, voice } of speakers)
    voice.sync(
      name,
      names.filter((one) => one !== name),
    );
  return speakers;
}

test('players who turn their voices on hear each other until one of them goes', async () => {
  const [ann, ben, cat] = openRoom('a', 'b', 'c');
  // One after the other: the greeting of `ann` finds nobody switched on, that of `ben` is answered
  // by `ann`, and that of `cat` by both. So `ben` first answers an offer from `ann` and then makes
  // his own to `cat`.
  for (const { voice } of [ann, ben, cat]) {
    voice.toggle();
    await settle();
  }
  expect([ann, ben, cat].map(({ voice }) => voice.state())).toEqual(
    Array(3).fill({ on: true, pending: false, error: '', count: 2 }),
  );
  // Of two, only the first by name has offered.
  expect(ben.made.map(({ localDescription }) => localDescription?.type)).toEqual(['answer', 'offer']);
  ann.voice.mute(true);
  expect(ann.players.map(({ muted }) => muted)).toEqual([true, true]);
  ben.voice.toggle();
  await settle();
  expect([ann.voice.state().count, ben.voice.state().on]).toEqual([1, false]);
  ann.voice.sync('a', ['b']);
  expect([ann.voice.state().count, ann.players.every(({ removed }) => removed)]).toEqual([0, true]);
});

test('a player who greets all the time costs five connections and then one a second, and strangers none', async () => {
  const [ann, ben] = openRoom('a', 'b');
  ann.voice.toggle();
  await settle();
  ann.voice.receive('x', { id: '1', kind: 'hello' });
  // All at one moment, each with a new id: greetings 0 to 4 connect at once, and of the rest only
  // the last is still waiting, for 1000 ms.
  for (let id = 0; id < 50; id++) ann.voice.receive('b', { id: `${id}`, kind: 'hello' });
  expect(ann.made).toHaveLength(5);
  ann.world.clock.pass(1000);
  expect(ann.made).toHaveLength(6);

  const answer = { type: 'answer', sdp: 'v=0\r\nm=audio 9 x\r\n' };
  // The same answer with a second media line. It must be passed over without spoiling the
  // connection for the proper answer after it.
  const video = { ...answer, sdp: `${answer.sdp}m=video 9 x\r\n` };
  const [[, { id: to }]] = ben.heard;
  for (const description of [video, answer])
    ann.voice.receive('b', { id: '49', kind: 'sdp', to, description });
  await settle();
  expect(ann.made[5].remoteDescription).toEqual(answer);
});

test('a player who comes and goes under one name costs no more', async () => {
  const [ann, ben] = openRoom('a', 'b');
  ann.voice.toggle();
  await settle();
  const [[, { id: to }]] = ben.heard;
  for (let i = 0; i < 50; i++) {
    // The pace lets five greetings through: hello, ready and hello of the first round, hello and
    // ready of the second. Three of them connect, the first hello and the ready after each bye;
    // the other two find a connection in place and are merely answered.
    for (const kind of ['hello', 'bye', 'ready', 'hello']) ann.voice.receive('b', { id: '1', kind, to });
  }
  expect(ann.made).toHaveLength(3);
  ann.world.clock.pass(1000);
  expect(ann.made).toHaveLength(4);
  expect(ben.heard.map(([, { kind }]) => kind)).toEqual(['hello', ...Array(4).fill('ready')]);
  // Whoever has gone again meanwhile costs nothing at all.
  for (const kind of ['bye', 'hello', 'bye']) ann.voice.receive('b', { id: '1', kind });
  // The last bye has stopped the greeting that waited, so the passing second starts nothing.
  ann.world.clock.pass(1000);
  expect(ann.made).toHaveLength(4);
});

test('a player is heard who has switched his voice on, off and on again in a moment', async () => {
  const [ann, ben] = openRoom('a', 'b');
  ben.voice.toggle();
  await settle();
  const [[, { id: to }]] = ann.heard;
  const description = { type: 'offer', sdp: 'v=0\r\nm=audio 9 x\r\n' } as const;
  const call: VoiceSignal = { id: '2', kind: 'sdp', to, description };
  for (const kind of ['hello', 'bye'] as const) ben.voice.receive('a', { id: '1', kind });
  // The ready of a session that has just greeted must neither make another connection nor replace
  // the one that the offer is meant for.
  for (const signal of [{ ...call, kind: 'hello' }, { ...call, kind: 'ready' }, call]) {
    ben.voice.receive('a', signal);
  }
  await settle();
  expect(ben.voice.state().count).toBe(1);
});

test('a voice that is stopped while the microphone opens stays off, and the reason of a failure is told', async () => {
  const [ann] = openRoom('a', 'b');
  ann.voice.toggle();
  expect(ann.voice.state().pending).toBe(true);
  // Stops while the microphone is still opening; the stream that arrives afterwards belongs to an
  // outdated start and is released.
  ann.voice.toggle();
  await settle();
  expect(ann.voice.state()).toEqual({ on: false, pending: false, error: '', count: 0 });
  const refuse = () => Promise.reject(new Error('no'));
  const cases: [Partial<TestEnvironment>, string][] = [
    [{ openMicrophone: refuse }, '无法开启语音，请允许麦克风权限'],
    [{ isSecure: () => false }, '当前连接不支持麦克风，请从公网或离线附近房间进入'],
  ];
  // The changes add up in one environment: in the second case the microphone would still refuse,
  // but the insecure page is found first.
  for (const [change, error] of cases) {
    Object.assign(ann.world, change);
    ann.voice.toggle();
    await settle();
    expect(ann.voice.state()).toEqual({ on: false, pending: false, error, count: 0 });
  }
});
