import type { Environment } from '../environment';
import type { InvitationRules } from '../invitation/fields';
import type { TrustedIce } from '../invitation/iceServers';
import type { OfferInvitation } from '../invitation/invitation';
import type { NativeHmac } from '../invitation/proof';
import type { NamedTimers } from '../namedTimers';
import type { ChunkAssembler, ReceivedMessage } from './chunks';
import type { GuardedSteps } from './guardedSteps';
import type { Route } from './route';
import type { LinkMessage, SendQueue } from './sendQueue';

/** The connection of a host with one guest. It is made of two texts, and carries messages of bytes in their order. */
export interface PeerLink {
  /** The host's text. */
  offer(room: string): Promise<string>;
  /** The guest's text. `byHand`: people carry it back, who take longer than any service. */
  answer(offer: string, byHand?: boolean): Promise<string>;
  accept(answer: string): Promise<void>;
  /** False: nothing was sent. */
  send(message: LinkMessage): boolean;
  route(): Promise<Route>;
  status(): LinkStatus;
  close(reason?: string): void;
}

export interface LinkStatus {
  state: LinkState;
  queuedBytes: number;
  queuedPackets: number;
  /** Handed to the browser and not sent yet. */
  bufferedBytes: number;
  timers: number;
  sentBytes: number;
  receivedBytes: number;
}

export interface LinkListener {
  opened?(): void;
  message?(message: ReceivedMessage): void;
  /** The last piece of the message with this id has left. */
  sent?(id: unknown): void;
  closed?(reason: string): void;
}

export interface LinkOptions {
  /** Each message is a codec frame. */
  framed?: boolean;
  rules: InvitationRules;
  iceServers?: unknown;
  allowRelay?: boolean;
  /** Whether this device may play with others now. */
  permitted(): boolean;
  hmac?: NativeHmac;
  environment?: Environment;
  listener?: LinkListener;
}

export type LinkState = 'idle' | 'negotiating' | 'offered' | 'verifying' | 'connecting' | 'open' | 'closed';

/** A link with everything that it holds. */
export interface Link {
  readonly options: LinkOptions;
  readonly environment: Environment;
  readonly createPeer: NonNullable<Environment['createPeer']>;
  readonly rules: InvitationRules;
  readonly ice: TrustedIce;
  readonly framed: boolean;
  readonly timers: NamedTimers;
  readonly steps: GuardedSteps;
  readonly queue: SendQueue;
  state: LinkState;
  hostSide: boolean;
  peer: RTCPeerConnection | null;
  channel: RTCDataChannel | null;
  assembler: ChunkAssembler | null;
  /** The host's, until it has been answered. */
  offer: OfferInvitation | null;
  /** ms since 1970; an open link has no end. */
  expires: number;
  receivedBytes: number;
  /** Messages of a guest in the second that began then. */
  since: number;
  messages: number;
  close(reason: string): void;
}
