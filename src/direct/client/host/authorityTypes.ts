import type { AuthorityRoom } from '../../authority/authorityHost';
import type { DirectRules } from '../../directRules';
import type { Environment } from '../environment';

/** The page's side of the worker that runs one battle for all players of its room. */
export interface AuthorityPipe {
  /** False: nobody takes the command. */
  localCommand(text: string): boolean;
  remoteCommand(text: string, player: string): boolean;
  /** Lets the prepared battle begin. */
  activate(): boolean;
  /** Saves the battle now, if it is one that can go on later. */
  checkpoint(): void;
  /** The packet has left this page. */
  delivered(packet: number): void;
  status(): AuthorityStatus;
  close(reason?: string): void;
}

export interface AuthorityStatus {
  state: 'starting' | 'ready' | 'closed';
  /** Every player is in the battle. */
  initialized: boolean;
  /** The battle is over, and all that it said has been heard. */
  canRematch: boolean;
  queuedCommands: number;
  queuedBytes: number;
  pendingPackets: number;
  pendingBytes: number;
  acknowledgments: number;
  timers: number;
}

/** What the battle writes to one player. */
export interface AuthorityPacket {
  id: number;
  binary: boolean;
  data: Uint8Array<ArrayBuffer>;
  /** A frame that this page reads as it is. */
  localFrame?: true;
}

/** The room of a battle; a saved one goes on from what the worker has stored. */
export type HostedRoom = Omit<AuthorityRoom, 'resume'> & { resume?: true };

export interface AuthorityListener {
  ready?(): void;
  /** Both answer whether they have taken the packet, and call `done` once it has left. */
  local?(packet: AuthorityPacket, done: () => void): boolean;
  remote?(player: string, packet: AuthorityPacket, done: () => void): boolean;
  saveFailed?(): void;
  closed?(reason: string): void;
}

export interface AuthorityOptions {
  /** The pipe owns it. */
  worker: Worker;
  rules: DirectRules;
  room: HostedRoom;
  localPlayer: string;
  remotePlayers: readonly string[];
  prepareOpening?: boolean;
  localFrames?: boolean;
  environment?: Environment;
  listener: AuthorityListener;
}
