/*
 * Carries the voice of one other player over an RTC connection and plays it through an audio
 * element. The offering side starts at once; the other waits for the offer and answers it.
 * Descriptions and candidates pass through one queue, so that each step finds the connection as
 * the step before left it. After `close`, waiting steps and late events do nothing. The microphone
 * belongs to the caller and isn't stopped here.
 */
import type { Environment } from '../environment';

/** What two players' devices tell each other about their voices. */
export interface VoiceSignal {
  /** The sender's session: new each time he turns his voice on. */
  id: string;
  kind: 'hello' | 'ready' | 'bye' | 'ice' | 'sdp';
  /** The session that it is meant for. */
  to?: string;
  candidate?: RTCIceCandidateInit;
  description?: RTCSessionDescriptionInit;
}

/** The voice of one other player. */
export interface VoicePeer {
  isConnected(): boolean;
  mute(muted: boolean): void;
  takeCandidate(candidate: unknown): void;
  takeDescription(description: unknown): void;
  close(): void;
}

export interface VoicePeerOptions {
  environment: Environment;
  iceServers: RTCIceServer[];
  microphone: MediaStream;
  muted: boolean;
  /** One of two players offers, so that both don't. */
  offers: boolean;
  send(signal: Omit<VoiceSignal, 'id'>): void;
  /** With a text when something went wrong. */
  changed(error?: string): void;
}

const MOST_EARLY = 64;

export function openVoicePeer(options: VoicePeerOptions): VoicePeer {
  const { environment, iceServers, microphone, offers, send, changed } = options;
  const connection = environment.createPeer?.({ iceServers });
  if (!connection) throw new Error('RTC capability unavailable');
  const player = environment.createPlayer();
  player.muted = options.muted;
  let early: RTCIceCandidateInit[] = [];
  let isClosed = false;
  let last = Promise.resolve();

  /** Steps must not overtake each other. */
  const queue = (step: () => Promise<void>) => {
    // Failures are caught inside, so a step that fails doesn't keep the following ones from
    // running.
    last = last.then(async () => {
      if (isClosed) return;
      try {
        await step();
      } catch {
        if (!isClosed) changed('语音连接失败，请重新开启');
      }
    });
  };
  const describe = async (made: RTCSessionDescriptionInit) => {
    await connection.setLocalDescription(made);
    const { localDescription } = connection;
    if (isClosed || !localDescription) return;
    const { type, sdp } = localDescription;
    send({ kind: 'sdp', description: { type, sdp } });
  };
  const takeDescription = async (description: RTCSessionDescriptionInit) => {
    // A connection refuses candidates until it has a remote description, so those that came early
    // are added right after it.
    await connection.setRemoteDescription(description);
    const kept = early;
    early = [];
    for (const candidate of kept) await connection.addIceCandidate(candidate);
    if (description.type === 'offer') await describe(await connection.createAnswer());
  };

  connection.ontrack = ({ track, streams }) => {
    if (isClosed) return;
    player.srcObject = streams[0] ?? new MediaStream([track]);
    // Browsers may refuse to play sound before the user has clicked on the page; the text asks him
    // to do so.
    player.play().catch(() => !isClosed && changed('点击语音重新接听'));
  };
  connection.onconnectionstatechange = () => {
    if (!isClosed) changed(connection.connectionState === 'failed' ? '语音直连失败，请重新开启' : undefined);
  };
  connection.onicecandidate = ({ candidate }) => {
    // The null candidate that marks the end of gathering isn't sent.
    if (candidate && !isClosed) send({ kind: 'ice', candidate: candidate.toJSON() });
  };
  // Added before an offer or answer is made, so that it contains the voice.
  for (const track of microphone.getAudioTracks()) connection.addTrack(track, microphone);
  if (offers) queue(async () => describe(await connection.createOffer()));
  return {
    isConnected: () => connection.connectionState === 'connected',
    mute(muted) {
      player.muted = muted;
    },
    takeCandidate(given) {
      const candidate = given as RTCIceCandidateInit;
      queue(async () => {
        // Checked when its turn comes and not on arrival: a description queued earlier has been
        // applied by then. Early candidates beyond 64 are dropped.
        if (connection.remoteDescription) await connection.addIceCandidate(candidate);
        else if (early.length < MOST_EARLY) early.push(candidate);
      });
    },
    takeDescription(given) {
      queue(async () => {
        // The side that offers takes only answers, and the other only offers; anything else is
        // passed over without a message.
        const description = voiceDescription(given, offers ? 'answer' : 'offer');
        if (description) await takeDescription(description);
      });
    },
    close() {
      isClosed = true;
      connection.close();
      player.srcObject = null;
      player.remove();
    },
  };
}

/** Nothing but one voice may come this way. */
function voiceDescription(given: unknown, wanted: RTCSdpType): RTCSessionDescriptionInit | null {
  const { type, sdp } = (given ?? {}) as RTCSessionDescriptionInit;
  if (type !== wanted || typeof sdp !== 'string') return null;
  // Each medium has its own `m=` line: audio alone gives one and passes, audio with video gives
  // two and yields null.
  const media = sdp.split(/\r?\n/).filter((line) => line.startsWith('m='));
  return media.length === 1 && media[0].startsWith('m=audio ') ? { type, sdp } : null;
}
