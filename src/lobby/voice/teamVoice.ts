/*
 * Keeps voice contact with at most two teammates: signals travel over one WebSocket, and sound
 * over a peer connection to each. A press asks for the microphone and then calls listen, which
 * opens the socket; the service's welcome and its list of teammates lead to offers, answers and
 * candidates. Socket failures, a hidden page and leaving the page all end in stop, which closes
 * everything. Steps that had to wait compare a remembered number with the current count, so that
 * what belongs to an ended run changes nothing.
 */
import { nameButton } from '../../page/iconButton';
import { setAttr, setText } from '../../page/writeChanges';
import { type Fields, fieldsOf, listOf } from '../../rules/outsideRecord';
import { reasonOf } from '../../rules/reasonOf';
import { icon, markup, setMarkup } from '../markup';
import {
  closePeer,
  describeOffer,
  microphoneOf,
  openPeer,
  takeCandidate,
  takeDescription,
  type VoicePeer,
} from './teamVoicePeer';

export interface TeamVoiceOptions {
  button: HTMLButtonElement;
  status: HTMLElement;
  /** Gets an element for each teammate who is heard. */
  audioParent: HTMLElement;
  /** Of the service that lets teammates find each other. */
  transportURL?: string;
  iceServers?: RTCIceServer[];
}

/**
 * Checked in peer before a line is opened: with two in the map, a third id throws and attempt
 * shows the message.
 */
const MOST_PEERS = 2;
/** ms. */
const OPENING = 7000;

/** What teammates say to each other, from page to page. The microphone is the player's; listening needs none. */
export class TeamVoice {
  readonly peers = new Map<string, VoicePeer>();
  /**
   * True from the start of listen until stop, so also while the socket is still opening.
   */
  running = false;
  private readonly options: Required<TeamVoiceOptions>;
  /** Grows with every start and end: what belongs to an older one is dropped. */
  private generation = 0;
  /** The same for the microphone, which the player may refuse late. */
  private micAttempt = 0;
  /**
   * True while the browser asks the player, so that a second press withdraws the request instead
   * of making another.
   */
  private micPending = false;
  private stream: MediaStream | null = null;
  private socket: WebSocket | null = null;
  private player = '';
  /** As the service names them: nobody else may send signals, which would open a way to the microphone. */
  private teammates: readonly string[] = [];

  constructor(options: TeamVoiceOptions) {
    this.options = { transportURL: '/api/lobby/voice', iceServers: [], ...options };
    options.button.addEventListener('click', this.press);
    document.addEventListener('visibilitychange', this.leaveHidden);
    window.addEventListener('pagehide', this.leave);
    this.paint();
  }

  /**
   * Each request remembers its number. If request 1 is pending and the player presses again,
   * releaseMic raises the count to 2, and a stream granted for 1 is stopped on arrival.
   */
  async enableMic(): Promise<void> {
    if (!isSecureContext || !navigator.mediaDevices?.getUserMedia)
      throw new Error('麦克风需要 HTTPS 安全连接');
    this.micAttempt += 1;
    const attempt = this.micAttempt;
    this.micPending = true;
    try {
      const stream = await navigator.mediaDevices.getUserMedia({
        audio: { echoCancellation: true, noiseSuppression: true, autoGainControl: true },
        video: false,
      });
      if (attempt !== this.micAttempt) {
        stopStream(stream);
        return;
      }
      // The stream is stored before listening starts, so the first offers already carry it. If
      // listening was on, the existing senders get the track here and listen returns at once.
      await this.takeStream(stream);
      await this.listen();
    } finally {
      // An older request that ends late must not clear the mark of a newer one.
      if (attempt === this.micAttempt) this.micPending = false;
    }
  }

  /** The others are heard on. */
  releaseMic(): void {
    this.micAttempt += 1;
    this.micPending = false;
    if (this.stream) stopStream(this.stream);
    this.stream = null;
    // Taking the track away silences the sender without a new offer, and the connection stays up
    // for hearing.
    for (const { sender } of this.peers.values()) sender?.replaceTrack(null).catch(() => {});
    this.paint();
  }

  async listen(): Promise<void> {
    if (this.running || !isSecureContext || typeof RTCPeerConnection === 'undefined') return;
    this.generation += 1;
    this.running = true;
    const { generation } = this;
    try {
      await this.connect(generation);
    } catch (failure) {
      if (generation !== this.generation) return;
      // stop empties the status line, so the reason has to be written after it.
      this.stop();
      this.say(reasonOf(failure));
    }
  }

  stop(): void {
    this.running = false;
    this.generation += 1;
    for (const peer of this.peers.values()) closePeer(peer);
    this.peers.clear();
    this.teammates = [];
    this.releaseMic();
    if (this.socket) this.socket.onclose = null;
    // A socket that is still opening makes opened reject here; listen drops that failure because
    // the generation has moved on.
    this.socket?.close();
    this.socket = null;
    this.say('');
  }

  dispose(): void {
    this.stop();
    this.options.button.removeEventListener('click', this.press);
    document.removeEventListener('visibilitychange', this.leaveHidden);
    window.removeEventListener('pagehide', this.leave);
  }

  /**
   * A field rather than a method, so that dispose removes the very function that was added.
   */
  private readonly press = () => {
    if (this.stream || this.micPending) this.releaseMic();
    else this.enableMic().catch((failure) => this.say(reasonOf(failure)));
  };

  private readonly leave = () => this.stop();

  private readonly leaveHidden = () => {
    if (document.hidden) this.stop();
  };

  private async takeStream(stream: MediaStream): Promise<void> {
    this.stream = stream;
    this.paint();
    const track = microphoneOf(stream);
    // A track ends by itself when, say, the device is unplugged. If a newer stream has taken its
    // place by then, that one stays on.
    const release = () => {
      if (this.stream === stream) this.releaseMic();
    };
    track?.addEventListener('ended', release, { once: true });
    for (const { sender } of this.peers.values()) await sender?.replaceTrack(track);
  }

  private async connect(generation: number): Promise<void> {
    const address = new URL(this.options.transportURL, location.href);
    // A page under https may not open an unencrypted socket, so the scheme follows that of the
    // page.
    address.protocol = location.protocol === 'https:' ? 'wss:' : 'ws:';
    const socket = new WebSocket(address);
    // Stored before it is open, so that stop can close it during the wait.
    this.socket = socket;
    const isCurrent = () => this.running && generation === this.generation;
    // Each signal waits for the one before: together they would be applied in any order.
    let signals = Promise.resolve();
    socket.onmessage = ({ data }) => {
      const message = parse(data);
      if (!message || !isCurrent()) return;
      if (message.type === 'voice.signal') {
        // attempt catches what a signal throws, so one that fails does not block those queued
        // behind it.
        signals = signals.then(() =>
          this.attempt(isCurrent, () => this.signal(String(message.from), message.signal)),
        );
      } else this.hear(message, isCurrent);
    };
    await opened(socket);
    if (!isCurrent()) {
      socket.close();
      return;
    }
    // Set after opening, because until then opened reports a close as a failure to connect.
    socket.onclose = () => {
      if (this.socket !== socket) return;
      this.stop();
      this.say('语音已断开');
    };
  }

  private hear({ type, player, players, message }: Fields, isCurrent: () => boolean): void {
    if (type === 'voice.welcome') {
      // Must be known before the first list of teammates: compared with an empty id, every other
      // id would be greater, and both sides would call.
      this.player = String(player);
      this.send({ type: 'voice.enable' });
      this.say('队伍语音');
    } else if (type === 'voice.peers') {
      this.meet(listOf(players).map(String), isCurrent);
    } else if (type === 'voice.error') {
      this.stop();
      this.say(String(message ?? ''));
    }
  }

  /** Of two teammates the one with the smaller id calls. */
  private meet(teammates: readonly string[], isCurrent: () => boolean): void {
    // Replaced before anything else, since signal reads this list to decide whom to answer.
    this.teammates = teammates;
    for (const id of [...this.peers.keys()]) if (!teammates.includes(id)) this.remove(id);
    for (const id of teammates) {
      // Ids compare as text, so '10' comes before '9'. Player '5' with teammates '3' and '7' calls
      // '7' and waits for '3'.
      if (id > this.player && !this.peers.has(id)) void this.attempt(isCurrent, () => this.offer(id));
    }
  }

  private async attempt(isCurrent: () => boolean, step: () => Promise<void>): Promise<void> {
    try {
      if (isCurrent()) await step();
    } catch (failure) {
      if (isCurrent()) this.say(reasonOf(failure));
    }
  }

  private async offer(id: string): Promise<void> {
    // The peer enters the map before the first wait, so another list arriving meanwhile does not
    // cause a second offer.
    const peer = this.peer(id);
    this.send({ type: 'voice.signal', to: id, signal: await describeOffer(peer, this.stream) });
  }

  private async signal(id: string, value: unknown): Promise<void> {
    // Looked up when the signal's turn comes, as the sender may have left while it was queued.
    if (!this.teammates.includes(id)) return;
    const { description, candidate } = fieldsOf(value);
    const peer = this.peer(id);
    if (description) {
      const answer = await takeDescription(peer, description as RTCSessionDescriptionInit, () => this.stream);
      if (answer) this.send({ type: 'voice.signal', to: id, signal: answer });
    }
    if (candidate) await takeCandidate(peer, candidate as RTCIceCandidateInit);
  }

  private peer(id: string): VoicePeer {
    const known = this.peers.get(id);
    if (known) return known;
    if (!this.running || this.peers.size >= MOST_PEERS) throw new Error('队伍语音人数上限');
    const peer = openPeer(this.options.iceServers, this.options.audioParent, {
      signal: (signal) => this.send({ type: 'voice.signal', to: id, signal }),
      silenced: () => this.say('浏览器暂未允许播放语音'),
      // Once removed, the teammate counts as new, and the next list that names him can start
      // another call.
      failed: () => {
        this.remove(id);
        this.say('语音连接已中断');
      },
    });
    this.peers.set(id, peer);
    return peer;
  }

  private remove(id: string): void {
    const peer = this.peers.get(id);
    this.peers.delete(id);
    if (peer) closePeer(peer);
  }

  private send(message: object): void {
    // Messages for a socket that is not open are dropped, not kept for later.
    if (this.socket?.readyState === WebSocket.OPEN) this.socket.send(JSON.stringify(message));
  }

  private say(text: string): void {
    setText(this.options.status, text);
  }

  /** Others look like this button: whatever is written to it is copied, also when it is the same. */
  paint(): void {
    const { button } = this.options;
    // Follows the stream and not the request: while the browser is still asking, the button shows
    // the microphone as off.
    const isOn = this.stream !== null;
    nameButton(button, isOn ? '关闭队伍麦克风' : '开启队伍麦克风');
    setAttr(button, 'aria-pressed', isOn);
    setAttr(button, 'data-active', isOn);
    setMarkup(button, markup`${icon(isOn ? 'mic' : 'mic-off')}<span>语音</span>`);
  }
}

function parse(text: unknown): Fields | null {
  try {
    return fieldsOf(JSON.parse(String(text)));
  } catch {
    return null;
  }
}

function opened(socket: WebSocket): Promise<void> {
  // The first event decides. A close long after opening calls reject too, but a settled promise
  // ignores it. After a timeout the socket is closed by listen through stop.
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error('语音连接超时')), OPENING);
    const settle = (end: () => void) => () => {
      clearTimeout(timer);
      end();
    };
    socket.addEventListener('open', settle(resolve));
    const fail = settle(() => reject(new Error('语音服务不可用')));
    socket.addEventListener('error', fail);
    socket.addEventListener('close', fail);
  });
}

function stopStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
