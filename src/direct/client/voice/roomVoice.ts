/*
 * Keeps a direct voice connection to each other player of a room whose voice is on too. Switching
 * on opens the microphone, draws a new session id and greets the others; a greeting is answered
 * with `ready`, and either signal makes a receiver who is on connect. Descriptions and candidates
 * then reach the peer only if they carry the sender's current session and are meant for one's own.
 * `sync` has to name the players first, since signals from anybody else are ignored. Greetings are
 * paced per player, and the pace outlasts a bye.
 */
import { fieldsOf } from '../../../rules/outsideRecord';
import type { Environment } from '../environment';
import { createTimers } from '../namedTimers';
import { openVoicePeer, type VoicePeer, type VoiceSignal } from './voicePeer';

/** The players of a room talk to each other, each with each. Whatever fails here, the room stays. */
export interface RoomVoice {
  toggle(): void;
  stop(): void;
  /** Who is in the room now. */
  sync(own: string, others: readonly string[]): void;
  receive(player: string, signal: unknown): void;
  mute(muted: boolean): void;
  state(): VoiceState;
}

export interface VoiceState {
  on: boolean;
  /** The microphone is being opened. */
  pending: boolean;
  /** For the player; empty for none. */
  error: string;
  /** Players who hear each other. */
  count: number;
}

type Send = (player: string, signal: VoiceSignal) => void;

const LONGEST_ID = 48;
/** ms between two greetings of one player: each costs a new connection, or at least an answer. */
const PACE = 1000;
/** So many may come together: while one waits, what belongs to it is lost, and the two wouldn't hear each other. */
const MOST_AT_ONCE = 5;

export function createRoomVoice(
  environment: Environment,
  iceServers: readonly RTCIceServer[],
  send: Send,
  changed: () => void,
): RoomVoice {
  const servers = stunServers(iceServers);
  const timers = createTimers(environment.clock);
  const peers = new Map<string, VoicePeer>();
  /** The sessions of the others, null for one that has ended, and when their next greeting is due. */
  const sessions = new Map<string, { id: string | null; next: number }>();
  let others: readonly string[] = [];
  let own = '';
  let session = '';
  let microphone: MediaStream | null = null;
  let pending = 0;
  // Raised by each start and stop, so that a start can tell after waiting that it is outdated.
  // `pending` holds the number of the start under way, or 0.
  let generation = 0;
  let muted = false;
  let error = '';

  const tell = (player: string, signal: Omit<VoiceSignal, 'id'>) => {
    try {
      send(player, { id: session, ...signal });
    } catch {
      error = '语音联络中断，请重新开启';
    }
  };
  const tellAll = (kind: 'hello' | 'bye') => {
    for (const player of others) tell(player, { kind });
  };
  const drop = (player: string) => {
    const peer = peers.get(player);
    peers.delete(player);
    peer?.close();
  };
  // The bye goes out before the session is cleared, because `tell` stamps it on the signal. The
  // `sessions` of the others stay, and with them their pace.
  const stop = () => {
    generation++;
    pending = 0;
    timers.stopAll();
    if (microphone) tellAll('bye');
    session = '';
    release(microphone);
    microphone = null;
    for (const player of [...peers.keys()]) drop(player);
    error = '';
    changed();
  };
  const start = async () => {
    const token = ++generation;
    pending = token;
    error = '';
    changed();
    try {
      if (!environment.isSecure()) throw new Error('No secure page');
      const stream = await environment.openMicrophone();
      // Stopped or restarted while the microphone opened: nobody else holds this stream, and
      // unless it is released the device stays in use.
      if (generation !== token) {
        release(stream);
        return;
      }
      microphone = stream;
      // Three 32-bit numbers and two dashes make at most 32 characters, within `LONGEST_ID`.
      session = [...environment.crypto.getRandomValues(new Uint32Array(3))].join('-');
      // A microphone that is unplugged or withdrawn ends its tracks by itself, which counts as
      // switching off.
      for (const track of stream.getTracks()) track.onended = () => microphone === stream && stop();
      tellAll('hello');
    } catch {
      if (generation === token)
        error = environment.isSecure()
          ? '无法开启语音，请允许麦克风权限'
          : '当前连接不支持麦克风，请从公网或离线附近房间进入';
    }
    if (generation !== token) return;
    pending = 0;
    changed();
  };
  /** A player has turned his voice on, or answers that he has. */
  const greet = (player: string, { kind, id }: VoiceSignal) => {
    if (!microphone || !others.includes(player)) return;
    const known = sessions.get(player);
    const isNew = known?.id !== id;
    if (isNew || kind === 'hello') {
      const now = environment.clock.now();
      // Turns are 1000 ms apart. Five greetings at time 0 are due at 0 to 4000, which makes `wait`
      // -4000 to 0, and they pass; a sixth is due at 5000 and waits 1000.
      const due = Math.max(known?.next ?? now, now);
      const wait = due - now - (MOST_AT_ONCE - 1) * PACE;
      if (wait > 0) {
        timers.start(player, wait, () => greet(player, { kind, id }));
        return;
      }
      if (isNew) drop(player);
      sessions.set(player, { id, next: due + PACE });
    }
    // Only a hello is answered, or two players would answer each other without end. The answer
    // goes out before any offer, which the other side ignores until it knows this session.
    if (kind === 'hello') tell(player, { kind: 'ready', to: id });
    if (!peers.has(player)) connect(player, id, microphone);
  };
  // Names are compared so that just one side offers: of a and b it is a. `to` stays the session
  // that the connection was made for, even if the player has begun another.
  const connect = (player: string, to: string, stream: MediaStream) => {
    const peer = openVoicePeer({
      environment,
      iceServers: servers,
      microphone: stream,
      muted,
      offers: own < player,
      send: (signal) => tell(player, { ...signal, to }),
      changed(text) {
        if (text) error = text;
        changed();
      },
    });
    peers.set(player, peer);
  };
  return {
    toggle: () => (microphone || pending ? stop() : void start()),
    stop,
    sync(player, players) {
      const joined = players.filter((one) => !others.includes(one));
      for (const left of others.filter((one) => !players.includes(one))) {
        timers.stop(left);
        drop(left);
        sessions.delete(left);
      }
      own = player;
      others = [...players];
      if (microphone) for (const one of joined) tell(one, { kind: 'hello' });
    },
    receive(player, given) {
      const signal = fieldsOf(given) as unknown as VoiceSignal;
      const { id, kind, to } = signal;
      if (!others.includes(player) || typeof id !== 'string' || id.length > LONGEST_ID) return;
      const known = sessions.get(player);
      const isCurrent = known?.id === id;
      if (kind === 'bye') {
        // A new session whose greeting waits isn't in `sessions` yet, so its timer must be stopped
        // before the ids are compared.
        timers.stop(player);
        if (!isCurrent) return;
        // The entry stays because of its `next`; without an id, whatever greeting follows counts
        // as new.
        known.id = null;
        drop(player);
        changed();
      } else if (kind === 'hello' || (kind === 'ready' && to === session)) {
        greet(player, signal);
      } else if (microphone && isCurrent && to === session) {
        const peer = peers.get(player);
        if (kind === 'ice') peer?.takeCandidate(signal.candidate);
        if (kind === 'sdp') peer?.takeDescription(signal.description);
      }
    },
    mute(on) {
      muted = on;
      for (const peer of peers.values()) peer.mute(on);
    },
    state: () => ({
      on: microphone !== null,
      pending: pending !== 0,
      error,
      count: [...peers.values()].filter((peer) => peer.isConnected()).length,
    }),
  };
}

function release(stream: MediaStream | null): void {
  for (const track of stream?.getTracks() ?? []) {
    track.onended = null;
    track.stop();
  }
}

/** Voices take the straight way or none. */
function stunServers(iceServers: readonly RTCIceServer[]): RTCIceServer[] {
  // `urls` may be one address or a list. Of `['stun:a', 'turn:b']` only `{ urls: 'stun:a' }`
  // remains, so no relay is used.
  return iceServers
    .flatMap(({ urls }) => urls)
    .filter((url) => /^stuns?:/.test(url))
    .map((urls) => ({ urls }));
}
