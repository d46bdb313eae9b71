import type { GameBridge } from '../../../network/gameBridge';
import type { FrameDecoder } from '../../../network/wire/frameDecoder';
import type { OrvaneRiVoWire } from '../../../network/wire/wireModule';
import type { Alarm, Clock } from '../../../network/world/clock';
import type { CommandQueue } from '../../../network/world/commandQueue';
import type { Packet } from '../../../records/orderPackets';
import type { RowCodec } from '../../rowCodec';
import type { DirectRoomHandle, DirectRoomListener, DirectRoomOptions, RoomStatus } from '../room/roomTypes';
import type { DirectTraffic, TrafficMeter } from './linkTraffic';

/** The way of the battle page into battles between devices. It has one room at a time. */
export interface DirectGameClient {
  /** Opens a new room. Throws while another one stands. */
  create(options?: Partial<DirectRoomOptions>): DirectRoomHandle;
  rematch(): boolean;
  /** A battle loads or runs. */
  readonly active: boolean;
  /** It has begun for everybody. */
  readonly ready: boolean;
  /** Whether the command is on its way. */
  send(command: Packet): boolean;
  getPlayer(): string | null;
  getState(): DirectClientState;
  getTraffic(): DirectTraffic;
  depart(): void;
  checkpoint(): void;
  leaveBattle(): void;
  revoke(): void;
  dispose(): void;
}

export type DirectClientState = (RoomStatus | { state: 'idle' }) & {
  commands: ReturnType<CommandQueue['counts']>;
};

export interface DirectClientListener
  extends Pick<DirectRoomListener, 'changed' | 'starting' | 'activated' | 'closed'> {
  connected?(): void;
  /** A player was lost, or the line to him, before the battle was decided. */
  interrupted?(): void;
  /** ms to the battle and back. */
  latency?(ms: number): void;
}

/** Every other member may be missing on older pages. */
export type DirectBridge = Pick<GameBridge, 'snapshot' | 'frame' | 'disconnected'> & Partial<GameBridge>;

export interface DirectClientOptions extends Omit<DirectRoomOptions, 'listener'> {
  bridge: DirectBridge;
  wire: typeof OrvaneRiVoWire;
  keys: readonly string[];
  listener?: DirectClientListener;
  /** Brings the battle onto the display before it begins. */
  prepareDisplay(): Promise<unknown>;
  /** Every battle that was on this page ends here. */
  beforeStart(): void;
}

/** What is known of the battle that loads or runs. */
export interface ClientState {
  readonly options: DirectClientOptions;
  readonly bridge: DirectBridge;
  readonly wire: typeof OrvaneRiVoWire;
  readonly clock: Clock;
  readonly commands: CommandQueue;
  readonly rows: RowCodec;
  readonly traffic: TrafficMeter;
  frames: FrameDecoder;
  room: DirectRoomHandle | null;
  player: string | null;
  hostSide: boolean;
  active: boolean;
  ready: boolean;
  welcomed: boolean;
  preparing: boolean;
  /** First targets are being chosen. */
  opening: boolean;
  /** The player has left, or has won because others have. */
  departed: boolean;
  decided: boolean;
  pinged: boolean;
  receivedAt: number;
  watch: Alarm | null;
  prepareDisplay(): void;
}
