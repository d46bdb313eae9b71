import type { DirectRoom, PersonalAppearance, SaveHeader } from '../../directRoom';
import type { DirectRules } from '../../directRules';
import type { RoomSettings } from '../../roomSettings';
import type { DecodedMessage } from '../codec/codecPipe';
import type { CompressedLink, CompressedStatus } from '../codec/compressedLink';
import type { Environment } from '../environment';
import type { AuthorityPacket, AuthorityPipe, AuthorityStatus } from '../host/authorityTypes';
import type { NativeHmac } from '../invitation/proof';
import type { NamedTimers } from '../namedTimers';
import type { ResumeHelper } from '../resume/resumeHelper';
import type { SeatProof } from '../resume/seatProof';
import type { RoomVoice, VoiceState } from '../voice/roomVoice';
import type { VoiceSignal } from '../voice/voicePeer';
import type { PlayerProfile } from './playerProfile';

/** The end of a room whose player has gone himself: that is no lost link. */
export const LEFT = 'Direct room closed';

/** One room of devices, as its host or as one of its guests has it. */
export interface DirectRoomHandle {
  /** Opens the room and answers the first invitation. */
  host(profile: PlayerProfile, settings: Partial<RoomSettings>): Promise<string>;
  /** Answers the text that its host is waiting for. `byHand`: people carry it to him. */
  join(offer: string, profile: PlayerProfile, slot?: number, byHand?: boolean): Promise<string>;
  inviteNext(): Promise<string>;
  clearInvite(): void;
  accept(answer: string): Promise<void>;
  /** Whether the seat may still be had. */
  move(slot: number): boolean;
  start(): boolean;
  rematch(): boolean;
  /** Leaves the running battle and begins another with the same players. */
  replace(): boolean;
  /** Goes on with a battle that was cut off. */
  restore(header: SaveHeader): Promise<void>;
  /** The battle stands on this device's display. */
  loaded(): boolean;
  command(text: string): boolean;
  checkpoint(): void;
  depart(): void;
  readonly audio: RoomVoice;
  status(): RoomStatus;
  /** Direct play is no longer allowed; a battle that runs or loads goes on. */
  revoke(): void;
  close(reason?: string): void;
}

export type RoomState = keyof typeof STATE_TEXT;

export const STATE_TEXT = {
  idle: '未连接',
  connecting: '正在连接',
  inviting: '附近发现已开启',
  authenticating: '正在核对房间',
  waiting: '等待开战',
  loading: '正在准备战场',
  battle: '直连对战',
  closed: '已断开',
} as const;

export interface RoomStatus {
  audio: VoiceState;
  state: RoomState;
  hostSide: boolean;
  localPlayer: string | null;
  localLoaded: boolean;
  remoteLoaded: boolean;
  /** There is a free seat that somebody may take. */
  canInvite: boolean;
  /** There is one, and nobody is invited. */
  needsInvite: boolean;
  /** Somebody has answered the invitation, and is on his way in. */
  isAnswered: boolean;
  /** A guest who has not been let in knows only its id. */
  room: ({ id: string } & Partial<DirectRoom>) | null;
  link?: CompressedStatus;
  authority?: AuthorityStatus;
}

/** A packet of the battle, as it came or already read. */
export type BattleMessage = Omit<DecodedMessage, 'id'> & Pick<AuthorityPacket, 'localFrame'>;

export interface DirectRoomListener {
  changed?(status: RoomStatus): void;
  closed?(reason: string): void;
  /** Somebody has left the battle for good. */
  departure?(won: boolean): void;
  starting?(battle: { room: DirectRoom; player: string }): void;
  /** All players are in the battle that this device computes. */
  preparing?(): void;
  activated?(): void;
  packet?(packet: BattleMessage): void;
}

export interface DirectRoomOptions {
  environment?: Environment;
  listener?: DirectRoomListener;
  rules: DirectRules;
  permitted(): boolean;
  codecWorker(): Worker;
  authorityWorker(): Worker;
  iceServers?: RTCIceServer[];
  allowRelay?: boolean;
  hmac?: NativeHmac;
  decodeFrames?: boolean;
  resume?: ResumeHelper;
  appearance?(): PersonalAppearance | undefined;
  saveFailed?(): void;
}

/** One guest, or the one who is invited, as his host knows him. */
export interface GuestSeat {
  player: string;
  link: CompressedLink | null;
  opened: boolean;
  /** He has his seat. */
  admitted: boolean;
  proof?: SeatProof;
  appearance?: PersonalAppearance;
  loaded: boolean;
  active: boolean;
  /** ms; when the next word of his voice is due. */
  nextWord: number;
}

/** All that one device knows of its room. */
export interface RoomSession {
  readonly options: DirectRoomOptions;
  readonly environment: Environment;
  readonly rules: DirectRules;
  readonly voice: RoomVoice;
  readonly timers: NamedTimers;
  readonly isClosed: boolean;
  state: RoomState;
  hostSide: boolean;
  localPlayer: string | null;
  roomId: string | null;
  room: DirectRoom | null;
  profile: PlayerProfile | null;
  ownProof: SeatProof | null;
  /** A guest's host, once he has proved who he is. */
  hostProof: SeatProof | null;
  /** A host's guests in the order in which they came. */
  guests: Map<string, GuestSeat>;
  pendingInvite: GuestSeat | null;
  hostLink: CompressedLink | null;
  pipe: AuthorityPipe | null;
  battleId: string | null;
  localLoaded: boolean;
  activationAsked: boolean;
  /** Goes down with every control message. */
  controlId: number;
  /** The guests haven't heard of the last change. */
  hasNews: boolean;
  /** A guest's words for other voices, on their way to the host. */
  voiceWords: { to: string; data: VoiceSignal }[];
  notify(): void;
  close(reason: string): void;
}
