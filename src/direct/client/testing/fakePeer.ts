// Connections between devices, in memory. A description names the peer that wrote it, and whoever reads it finds it.

const FINGERPRINT = `a=fingerprint:sha-256 ${Array(32).fill('0A').join(':')}`;

export interface FakeNetwork {
  createPeer(): RTCPeerConnection;
  peers: FakePeer[];
  /** Channels keep what they are given until it flows again. */
  setFlowing(flowing: boolean): void;
}

/**
 * All peers of one network share the list and the flag. A peer's place in the list is its address,
 * so peers must stay in it, even closed ones.
 */
export function fakeNetwork(): FakeNetwork {
  const peers: FakePeer[] = [];
  const network = { flowing: true };
  return {
    peers,
    // Works without `this`, because testEnvironment takes it off the network as a bare function.
    createPeer() {
      const peer = new FakePeer(peers, network);
      peers.push(peer);
      return peer as unknown as RTCPeerConnection;
    },
    // The flag must change before the flush, which does nothing while it is down. When the flow
    // stops, packets just stay where they are.
    setFlowing(flowing) {
      network.flowing = flowing;
      for (const { channel } of peers) channel?.flush();
    },
  };
}

class FakePeer {
  channel: FakeChannel | null = null;
  localDescription: RTCSessionDescriptionInit | null = null;
  iceGatheringState = 'new';
  iceConnectionState = 'new';
  connectionState = 'new';
  ondatachannel: unknown = null;
  oniceconnectionstatechange: (() => void) | null = null;
  onconnectionstatechange: (() => void) | null = null;
  other: FakePeer | null = null;
  closed = false;

  constructor(
    readonly peers: FakePeer[],
    readonly network: { flowing: boolean },
  ) {}

  /**
   * ondatachannel is not called here. Both sides make a channel of their own, and whatever one
   * sends comes out at the other.
   */
  createDataChannel(_label: string, { protocol }: RTCDataChannelInit): FakeChannel {
    this.channel = new FakeChannel(this, protocol ?? '');
    return this.channel;
  }
  createOffer = async () => this.describe('offer');
  createAnswer = async () => this.describe('answer');
  /**
   * Gathering is complete at once, so nobody has to wait for candidates.
   */
  async setLocalDescription(description: RTCSessionDescriptionInit) {
    this.localDescription = description;
    this.iceGatheringState = 'complete';
  }
  async setRemoteDescription({ sdp }: RTCSessionDescriptionInit) {
    // Text without the fake-peer line gives NaN as index, and so no other peer.
    const other = this.peers[Number(/a=fake-peer:(\d+)/.exec(sdp ?? '')?.[1])];
    this.other = other;
    // Whoever is second to read the other's description opens both channels, in a microtask. A
    // channel made after this point would not be opened.
    if (other?.other === this) for (const { channel } of [this, other]) queueMicrotask(() => channel?.open());
  }
  /**
   * One nominated pair, with a direct candidate here and a relayed one on the far side.
   */
  async getStats() {
    const pair = { localCandidateId: 'a', remoteCandidateId: 'b', state: 'succeeded', nominated: true };
    return new Map<string, object>([
      ['p', { ...pair, id: 'p', type: 'candidate-pair' }],
      ['a', { id: 'a', candidateType: 'host' }],
      ['b', { id: 'b', candidateType: 'relay' }],
    ]);
  }
  close() {
    if (this.closed) return;
    this.closed = true;
    this.channel?.close();
  }
  /** What the browser tells of the way to the other device. */
  setIce(state: string) {
    // Changes this device's view alone; the channel and the other peer go on as before.
    this.iceConnectionState = state;
    this.oniceconnectionstatechange?.();
  }
  private describe(type: RTCSdpType): RTCSessionDescriptionInit {
    const name = `a=fake-peer:${this.peers.indexOf(this)}`;
    const media = 'm=application 9 UDP/DTLS/SCTP webrtc-datachannel';
    return { type, sdp: ['v=0', FINGERPRINT, media, 'a=sctp-port:5000', name, ''].join('\r\n') };
  }
}

class FakeChannel {
  readyState = 'connecting';
  ordered = true;
  maxPacketLifeTime = null;
  maxRetransmits = null;
  bufferedAmount = 0;
  onopen: (() => void) | null = null;
  onclose: (() => void) | null = null;
  onmessage: ((event: { data: ArrayBuffer }) => void) | null = null;
  onbufferedamountlow: (() => void) | null = null;
  private waiting: Uint8Array<ArrayBuffer>[] = [];

  constructor(
    readonly peer: FakePeer,
    readonly protocol: string,
  ) {}

  /**
   * A channel that was closed before its microtask came stays closed.
   */
  open() {
    if (this.readyState !== 'connecting') return;
    this.readyState = 'open';
    this.onopen?.();
  }
  /**
   * Bytes count as buffered until the flush: two packets of 100 in one task show 200. The first
   * flush takes both, and the second finds nothing.
   */
  send(bytes: Uint8Array<ArrayBuffer>) {
    this.waiting.push(bytes);
    this.bufferedAmount += bytes.length;
    queueMicrotask(() => this.flush());
  }
  flush() {
    if (!this.peer.network.flowing || this.waiting.length === 0) return;
    // The list is emptied before delivery, so that what a handler sends meanwhile goes into a new
    // one and isn't lost.
    const sent = this.waiting;
    this.waiting = [];
    this.bufferedAmount = 0;
    // The receiver gets the whole buffer behind the view, so a sender must not pass a view of just
    // a part.
    for (const { buffer } of sent) this.peer.other?.channel?.onmessage?.({ data: buffer });
    this.onbufferedamountlow?.();
  }
  close() {
    // This side's own onclose isn't called; only the other end hears of it.
    if (this.readyState === 'closed') return;
    this.readyState = 'closed';
    const other = this.peer.other?.channel;
    // What was sent before still arrives.
    queueMicrotask(() =>
      queueMicrotask(() => {
        // An end that has closed by itself in the meantime is not told again.
        if (other?.readyState !== 'open') return;
        other.readyState = 'closed';
        other.onclose?.();
      }),
    );
  }
}
