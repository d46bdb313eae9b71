/** The line to one teammate. */
export interface VoicePeer {
  connection: RTCPeerConnection;
  /** Ways to him that have arrived before his description. */
  candidates: RTCIceCandidateInit[];
  audio: HTMLAudioElement | null;
  /** Carries the microphone, or silence until there is one. */
  sender: RTCRtpSender | null;
}

export interface PeerEvents {
  signal(signal: object): void;
  /** The browser plays nothing before the player has pressed something. */
  silenced(): void;
  failed(): void;
}

const MOST_CANDIDATES = 32;

export function openPeer(
  iceServers: RTCIceServer[],
  audioParent: HTMLElement,
  { signal, silenced, failed }: PeerEvents,
): VoicePeer {
  const connection = new RTCPeerConnection({ iceServers });
  const peer: VoicePeer = { connection, candidates: [], audio: null, sender: null };
  connection.onicecandidate = ({ candidate }) => {
    if (candidate) signal({ candidate: candidate.toJSON() });
  };
  connection.ontrack = ({ streams, track }) => {
    peer.audio ??= addAudio(audioParent);
    peer.audio.srcObject = streams[0] ?? new MediaStream([track]);
    peer.audio.play().catch(silenced);
  };
  connection.onconnectionstatechange = () => {
    if (connection.connectionState === 'failed') failed();
  };
  return peer;
}

/** The one who calls makes the way for both voices, also while he is silent himself. */
export async function describeOffer(peer: VoicePeer, stream: MediaStream | null): Promise<object> {
  const { connection } = peer;
  peer.sender = openSender(connection, stream);
  await connection.setLocalDescription(await connection.createOffer({ offerToReceiveAudio: true }));
  return { description: connection.localDescription };
}

/** Answers an offer, or takes the answer to one. */
export async function takeDescription(
  peer: VoicePeer,
  description: RTCSessionDescriptionInit,
  /** The microphone may be switched on while this is under way. */
  stream: () => MediaStream | null,
): Promise<object | null> {
  const { connection } = peer;
  await connection.setRemoteDescription(description);
  for (const candidate of peer.candidates.splice(0)) await connection.addIceCandidate(candidate);
  if (description.type !== 'offer') return null;
  // The caller's way is used in both directions. One of our own would stay unused, and nobody would hear us.
  const [way] = connection.getTransceivers?.() ?? [];
  if (way) {
    way.direction = 'sendrecv';
    peer.sender = way.sender;
    await way.sender.replaceTrack(microphoneOf(stream()));
  } else peer.sender ??= openSender(connection, stream());
  await connection.setLocalDescription(await connection.createAnswer());
  return { description: connection.localDescription };
}

export async function takeCandidate(peer: VoicePeer, candidate: RTCIceCandidateInit): Promise<void> {
  const { connection, candidates } = peer;
  if (connection.remoteDescription) await connection.addIceCandidate(candidate);
  else if (candidates.length < MOST_CANDIDATES) candidates.push(candidate);
}

export function closePeer({ connection, audio }: VoicePeer): void {
  connection.onicecandidate = null;
  connection.ontrack = null;
  connection.onconnectionstatechange = null;
  connection.close();
  if (!audio) return;
  audio.pause();
  audio.srcObject = null;
  audio.remove();
}

export function microphoneOf(stream: MediaStream | null): MediaStreamTrack | null {
  return stream?.getAudioTracks()[0] ?? null;
}

/** Older browsers have none for a player who is silent. */
function openSender(connection: RTCPeerConnection, stream: MediaStream | null): RTCRtpSender | null {
  const track = microphoneOf(stream);
  if (stream && track) return connection.addTrack(track, stream);
  return connection.addTransceiver?.('audio', { direction: 'sendrecv' }).sender ?? null;
}

function addAudio(parent: HTMLElement): HTMLAudioElement {
  const audio = document.createElement('audio');
  audio.autoplay = true;
  audio.setAttribute('playsinline', '');
  parent.append(audio);
  return audio;
}
