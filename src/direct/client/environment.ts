import { type Clock, pageClock } from '../../network/world/clock';

/** What direct play needs of the page around it. Tests bring their own. */
export interface Environment {
  /** For all limits; it never jumps. */
  readonly clock: Clock;
  /** ms since 1970: only invitations are dated by it. */
  wallTime(): number;
  readonly crypto: Crypto;
  /** Missing where the browser has no connections between devices. */
  readonly createPeer: ((configuration: RTCConfiguration) => RTCPeerConnection) | null;
  /** Hears what the app and other parts of the page tell. */
  readonly events: EventTarget;
  isHidden(): boolean;
  /** Only a secure page gets a microphone. */
  isSecure(): boolean;
  openMicrophone(): Promise<MediaStream>;
  /** Something that plays voices and isn't seen; it is on the page until it is removed. */
  createPlayer(): HTMLAudioElement;
}

export const pageEnvironment: Environment = {
  clock: pageClock,
  wallTime: () => Date.now(),
  get crypto() {
    return globalThis.crypto;
  },
  get createPeer() {
    return typeof RTCPeerConnection === 'function'
      ? (configuration: RTCConfiguration) => new RTCPeerConnection(configuration)
      : null;
  },
  get events() {
    return window;
  },
  isHidden: () => document.hidden,
  isSecure: () => globalThis.isSecureContext === true,
  openMicrophone: () =>
    navigator.mediaDevices.getUserMedia({
      audio: { echoCancellation: true, noiseSuppression: true, autoGainControl: true },
      video: false,
    }),
  createPlayer() {
    const player = document.createElement('audio');
    player.autoplay = true;
    player.hidden = true;
    document.body.append(player);
    return player;
  },
};
