import type { FrameCell, frameKeys } from '../../battle/players/frameColumns';
import type {
  Actor,
  BattleState,
  FactionId,
  MapClickPlacement,
  OwnerId,
  Point,
  Team,
} from '../../records/battleTypes';
import type { Packet } from '../../records/orderPackets';
import type { DirectProvider } from './lobbyHandles';

/** Admits the page to a battle: to one on the world server, or to a drill that it runs itself. */
export interface AccessTicket {
  room: string;
  /** Only its port is read. The socket itself goes to `roomPath` on the page's own origin. */
  endpoint?: string;
  roomPath?: string;
  /** Part of a subprotocol's name, so it has only letters and digits. */
  token?: string;
  /** The page watches and may not command. */
  spectator?: boolean;

  /** A drill: no socket is opened. */
  local?: boolean;
  /** A drill that belongs to no room of the lobby. */
  detached?: boolean;
  seed?: number;
  team?: Team;
  player?: OwnerId;
  name?: string;
  faction?: FactionId;
  settings?: Record<string, unknown>;
  [field: string]: unknown;
}

export interface TrafficReport {
  uploadBytesPerSecond: number;
  downloadBytesPerSecond: number;
  /** Since the player came into his room. */
  totalUploadedBytes?: number;
  totalDownloadedBytes?: number;
  /** Still waiting in the socket. */
  bufferedBytes: number;
}

/** What became of the connection, for reports of faults. */
export interface ConnectionEvent {
  kind: string;
  detail: string;
  /** ms of the wall clock. */
  at: number;
  /** Attempts to come back since the last success. */
  attempt: number;
}

/**
 * The connection to other players; `active` tells whether it is in use. Direct play replaces members while one of its
 * battles runs: look them up when you call them.
 */
export interface NetworkSessionApi {
  readonly active: boolean;
  readonly ready: boolean;
  canRematch(): boolean;
  /** `progress` hears who is still waited for. Answers false when the player has gone on to something else. */
  rematch(progress: (text: string) => void): Promise<boolean>;
  /** The last battle can't be returned to any more. */
  forgetWorld(): void;
  /** Leads the player back into it, and tells him when that fails. Null: there is none. */
  rejoinWorld(): Promise<void> | null;
  /** Starts a battle in the player's own room. */
  startHome(): Promise<void>;
  /**
   * The battle that the player fought alone in his own room is over, or another one has taken its place. With its seed
   * only that one is meant.
   */
  endHomeDrill(seed?: number): void;
  replayLocal(access: Record<string, unknown>): void;
  resumeLocal(access: Record<string, unknown>): void;
  cancelEntry(): void;
  setDirect(provider: DirectProvider): void;
  getState(): Record<string, unknown>;
  tick(): void;
  open(source?: string, checked?: unknown): void | Promise<void>;
  /** Tells the player something where he looks: among the rooms, or over the map. */
  report(text: string): void;
  /** Whether the packet was accepted for sending. */
  send(packet: Packet): boolean;
  syncDeployment(): void;
  getTraffic(): TrafficReport;
  getDiagnostics(): ConnectionEvent[];
  getPlayer(): unknown;
  clearSignal(markerId: string): boolean;
  /** With `cancelEntry` false a way into a battle that the player is on goes on. */
  leaveBattle(cancelEntry?: boolean): void;
  /** Answers what was left. */
  suspend(away?: boolean): AccessTicket | null;
  order(
    state: BattleState,
    point: Point,
    placement?: MapClickPlacement,
  ): { kind: string } & Record<string, unknown>;
  dispose(): void;
}

/** Cells of a frame's row by the actor's field. */
export type ActorValues = { [Field in (typeof frameKeys)[number]]?: FrameCell };

/** Eases actors between two received frames of a battle that is computed elsewhere. `now` in ms of the page. */
export interface NetworkMotion {
  tick(now: number): void;
  clear(): void;
  /** So far the battle had come when its frame arrived. */
  confirm(elapsed: number, now: number): void;
  /** Writes the values into the actor; places and headings glide to theirs. */
  receive(actor: Actor, values: ActorValues, now: number): void;
  /** For poses that come only every `interval` ms. */
  receiveSparse(actor: Actor, values: ActorValues, now: number, interval: number): void;
  remove(id: string): void;
  /** Whether it was taken. */
  installForecast(packet: Packet, actors: ReadonlyMap<string, Actor>, now: number): boolean;
  /** Without a packet: the player has sent a command, which may change everything. */
  invalidateForecast(packet?: Packet, now?: number): void;
  getPlaybackStats(): Record<string, unknown>;
}
