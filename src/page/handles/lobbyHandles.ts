import type { AccessTicket } from './sessionHandles';

/** What the lobby service knows of the player and his rooms. It comes from outside: any of it may be missing. */
export interface LobbyState {
  player?: string;
  profile?: { name?: string };
  /** The room that he watches. */
  observation?: string | null;
  /** His seat. */
  own?: { room?: string; slot?: number } | null;
  /** The room that the service keeps for him. */
  homeRoom?: HomeRoom | null;
  [field: string]: unknown;
}

export interface HomeRoom {
  id?: string;
  state?: string;
  /** Its battle runs on the page of its host. */
  localMode?: boolean;
  localSeed?: number | null;
  seats?: ({ player?: string } | null)[];
  [field: string]: unknown;
}

export interface DrillName {
  room: string;
  seed: number;
}

/** How a lobby is built into a page. */
export interface LobbyOptions {
  container: HTMLElement;
  /** Gets the buttons of the team's voice and finds its place in the lobby's heading. */
  voiceToolbar: HTMLElement;
  direct?: DirectProvider;
  /** Shows part of the lobby beside the choices before a battle. */
  previewContainer?: HTMLElement;
  apiBase?: string;
  /** False: it works without the lobby service. */
  online?: boolean;
  isVisible?(): boolean;
  isDirectVisible?(): boolean;
  isBattleActive?(): boolean;
  checkWorld?(...question: unknown[]): unknown;
  /** Gets the settings of the room. */
  onStartHome?(settings: object): Promise<void>;
  onStart?(ticket: AccessTicket): void | Promise<void>;
  /** The player's seat is no longer in the room of this drill, or the room has none any more. */
  onCloseDrill?(drill: DrillName): void;
  /** The player has ended it. */
  onEndDrill?(drill: DrillName): void;
  onHistory?(): void;
  onHosted?(): void;
  hasHosted?(): boolean;
  onDeployment?(): void;
  onHome?(): void;
  onBattle?(room: string): void | Promise<void>;
  onObserve?(room: string): void | Promise<void>;
}

/** A lobby in the page. */
export interface LobbyHandle {
  /** The first answer of the lobby service; asked for again after a failure. */
  readonly ready: Promise<unknown>;
  /** Requests of others to join the player's rooms. */
  readonly requests: HTMLElement;
  wake(): void;
  suspend(options?: { battle?: boolean; shared?: boolean }): void;
  setDirect(provider: DirectProvider): void;
  selectSource(source: string): void;
  refreshSource(source: string, checked?: unknown): Promise<unknown>;
  refresh(): Promise<unknown>;
  showNotice(text: string, connection?: boolean): void;
  /** `current` tells whether the player still wants it. */
  startHome(preferences: object, current: () => boolean): Promise<void>;
  /** Brings the player's room in step with his choices. `timeout` in ms. */
  applyDeployment(preferences: object, timeout?: number): Promise<unknown>;
  getState(): LobbyState | null;
  dispose(): void;
}

export type MountLobby = (options: LobbyOptions) => LobbyHandle;

/**
 * The rooms of devices that play with each other without a server. Operations that fail do so with a text for the
 * player. Whatever they tell of other players is as those have sent it.
 */
export interface DirectProvider {
  /** The rooms are on display: only then the player's own is open to others. */
  setVisible(visible: boolean): void;
  getState(): DirectProviderState;
  /** Hears the state at once and after every change. Answers what ends it. */
  subscribe(changed: (state: DirectProviderState) => void): () => void;
  setDiscovery(on: boolean): void;
  /** Devices are found through the lobby service in place of those around. */
  setWorld?(on: boolean): void;
  refresh?(): Promise<unknown>;
  /** The player may have come to a seat in a room of the lobby service, or left it. */
  ownershipChanged?(): void;

  /** To another seat of the player's room. */
  move(slot: number): unknown;
  /** Into a room that was found nearby. */
  join(room: string, slot?: number): Promise<unknown>;
  qr(): Promise<unknown>;
  scan(): Promise<unknown>;
  start(): Promise<unknown>;
  resume(): Promise<unknown>;
  replace(): Promise<unknown>;
  leave(): unknown;

  /** The text that lets one guest in. Throws until the room is ready. */
  invitation(): string;
  /** The same, made anew: it lasts longest. */
  renewInvitation?(): Promise<string>;
  /** Lets the guest in who has answered the invitation. */
  acceptCode(offer: string, answer: string): Promise<unknown>;
  /** Into the room of an invitation; `send` brings the answer to its host. */
  joinCode?(offer: string, send: (answer: string) => unknown, slot?: number, way?: JoinWay): Promise<unknown>;

  toggleVoice(): void;
  stopVoice(): void;
  muteVoice(muted: boolean): void;

  /** A lobby that came along with direct play; it goes before the page's own. */
  mountLobby?: MountLobby;
}

export interface JoinWay {
  /** People carry the texts to and fro, which takes them longer than any service. */
  byHand?: boolean;
}

export interface DirectProviderState {
  /** Others can be found. */
  enabled: boolean;
  /** An operation is under way. */
  busy: boolean;
  /** For the player. */
  message: string;
  /** Rooms are joined by codes alone: there is no camera. */
  codeOnly?: boolean;
  /** The last battle can go on with the same players. */
  savedMatch?: boolean;
  /** Found nearby. */
  rooms: readonly unknown[];
  ownRoom: unknown;
  audio?: DirectAudio;
}

/** The voices of the player's room. */
export interface DirectAudio {
  on?: boolean;
  /** The microphone is being opened. */
  pending?: boolean;
  /** Players who take part. */
  count?: number;
  error?: string;
}

export interface LobbyModule {
  mountLobby: MountLobby;
  /** Gives one button the face of another. A press of it runs `activate`, or else presses the other one. Answers what ends it. */
  mirrorButton(source: HTMLElement, target: HTMLElement, activate?: () => void): () => void;
}

export interface SpaceModule {
  /** Opens a player's own room with his trophies. */
  openSpace(
    player: string,
    request: (route: string, method?: string, data?: unknown) => Promise<unknown>,
  ): void | Promise<void>;
}
