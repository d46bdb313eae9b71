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
  onStartHome?(): Promise<void>;
  onStart?(ticket: AccessTicket): void | Promise<void>;
  onCloseDrill?(drill: DrillName): void;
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

/** The rooms of devices that play with each other without a server. */
export interface DirectProvider {
  setVisible(visible: boolean): void;
  /** A lobby that came along with direct play; it goes before the page's own. */
  mountLobby?: MountLobby;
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
