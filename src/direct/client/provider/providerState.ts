import type { DirectProviderState } from '../../../page/handles/lobbyHandles';
import type { RoomSettings } from '../../roomSettings';
import { type DirectOwner, isAllowed } from '../directOwner';
import type { Environment } from '../environment';
import type { DirectGameClient } from '../game/clientTypes';
import type { InvitationRules } from '../invitation/fields';
import type { NamedTimers } from '../namedTimers';
import type { ResumeHelper } from '../resume/resumeHelper';
import type { PlayerProfile } from '../room/playerProfile';
import { type DirectRoomHandle, type RoomState, type RoomStatus, STATE_TEXT } from '../room/roomTypes';
import { type NearbyService, NO_NEARBY } from './nearbyBridge';

export interface DirectProviderOptions {
  resume?: ResumeHelper;
  client: DirectGameClient;
  nearby: NearbyService;
  owner: DirectOwner;
  profile(): PlayerProfile;
  settings(): RoomSettings;
  /** The player sits in a room of the lobby service, or fights there. */
  occupied(): boolean;
  environment?: Environment;
}

/** A room that its host advertises. The lobby checks what it shows of it. */
export interface DiscoveredRoom {
  id: string;
  [field: string]: unknown;
}

/** The device's own room while the player looks at the lobby, and all that was found around it. */
export interface Provider {
  readonly options: DirectProviderOptions;
  readonly environment: Environment;
  readonly client: DirectGameClient;
  readonly nearby: NearbyService;
  readonly rules: InvitationRules;
  readonly timers: NamedTimers;
  readonly subscribers: Set<(state: ProviderView) => void>;
  readonly rooms: Map<string, DiscoveredRoom>;
  enabled: boolean;
  visible: boolean;
  disposed: boolean;
  /** One operation at a time. */
  busy: boolean;
  /** What was begun under an older number no longer counts. */
  generation: number;
  savedMatch: boolean;
  session: DirectRoomHandle | null;
  /** The advertised room. */
  descriptor: DiscoveredRoom | null;
  invitation: string | null;
  hosted: { profile: PlayerProfile; settings: RoomSettings } | null;
  /** The last failure, for the player. */
  message: string;
  wasOccupied: boolean;
  /** Devices are found all over the world, and not nearby. */
  world: boolean;
  /** The same for the rooms that the player looks at. His own follows when its company has gone. */
  looksAtWorld: boolean;
  /** Who sits where, as it was advertised last. */
  positions: string;
  refreshing: Promise<unknown> | null;
}

export interface ProviderView extends DirectProviderState {
  available: boolean;
  permitted: boolean;
  visible: boolean;
  state: RoomState;
}

/** The room of this device, as far as there is one. */
export function statusOf({ client }: Provider): Partial<RoomStatus> & { state: RoomState } {
  return client.getState();
}

export function canAct(provider: Provider): boolean {
  const { disposed, enabled, visible, environment, options, client } = provider;
  const isLookedAt = !disposed && enabled && visible && !environment.isHidden();
  return isLookedAt && !client.active && isAllowed(options.owner.info());
}

export function canInvite(provider: Provider): boolean {
  const { canInvite, state } = statusOf(provider);
  return canInvite === true || state === 'inviting';
}

/** Whoever is with others, or in a battle, can't go elsewhere. A room that is closed holds nobody. */
export function isEngaged(provider: Provider): boolean {
  const { state, room } = statusOf(provider);
  return provider.client.active || (state !== 'closed' && (room?.roster?.length ?? 0) > 1);
}

/** Gives the player's room up. */
export function dropRoom(provider: Provider): void {
  // First, so that its closing finds nobody who would open another one.
  provider.session = null;
  provider.invitation = null;
  provider.client.leaveBattle();
}

export function notify(provider: Provider): void {
  const view = viewOf(provider);
  for (const hear of [...provider.subscribers]) {
    try {
      hear(view);
    } catch (error) {
      console.error(error);
    }
  }
}

export function viewOf(provider: Provider): ProviderView {
  const { options, nearby, savedMatch, enabled, visible, busy, rooms } = provider;
  const info = options.owner.info();
  const status = statusOf(provider);
  return {
    audio: status.audio,
    savedMatch,
    codeOnly: nearby.codeOnly === true,
    available: nearby.available && info.available === true,
    permitted: info.permitted === true,
    enabled,
    visible,
    state: status.state,
    busy,
    message: messageOf(provider, info.permitted === true, status.state),
    rooms: enabled ? [...rooms.values()] : [],
    ownRoom: ownRoomOf(provider, status),
  };
}

function messageOf({ message, nearby, enabled }: Provider, permitted: boolean, state: RoomState): string {
  if (message) return message;
  if (!permitted) return '管理平台已关闭直连';
  if (!nearby.available) return NO_NEARBY;
  return enabled ? STATE_TEXT[state] : '直连已关闭';
}

function ownRoomOf({ hosted, options }: Provider, status: Partial<RoomStatus>): object | null {
  const { room, hostSide, localPlayer, state } = status;
  if (!room?.roster || state === 'closed') return null;
  const { name } = hosted?.profile ?? options.profile();
  return { ...room, name, hostSide, localPlayer, state };
}
