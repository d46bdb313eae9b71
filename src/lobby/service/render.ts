import { rememberedWorld } from '../../network/world/rememberedWorld';
import { setChatRooms } from '../chat/refreshChat';
import { selectSource } from '../direct/roomSources';
import { isResting, type Lobby } from '../lobby';
import type { LobbyState, WorldRoom } from '../lobbyTypes';
import { show } from '../notice';
import { rememberRoom } from './recentRooms';
import { stableRoomOrder } from './roomOrder';
import { previewSeatMove } from './seatPreview';

/**
 * Shows a state of the lobby. `preview`: the service has said nothing new, and only something of this page is shown
 * otherwise, such as a seat that the player has picked.
 */
export function render(lobby: Lobby, next: LobbyState, preview = false): void {
  if (lobby.pressing) {
    lobby.deferredRender = { next, preview, epoch: lobby.refreshEpoch };
    return;
  }
  if (isResting(lobby)) return;
  if (!preview) confirm(lobby, next);
  const before = lobby.state;
  const state = previewSeatMove(next, lobby.seatIntent);
  if (state.pendingAdmission) show(lobby, '入场申请已发送，等待原玩家同意');
  else if (before?.pendingAdmission) show(lobby, '');
  lobby.state = { ...state, rooms: orderRooms(lobby, mergeRooms(state)) };
  if (state.peerOnly && !lobby.directSelected) selectSource(lobby, 'direct');
  lobby.directProvider?.ownershipChanged?.();
  const home = state.homeRoom?.id ?? null;
  setChatRooms(lobby, state.ownRoom?.id ?? home, home);
  if (state.observation || hasMoved(before, state)) lobby.voice.stop();
  lobby.display.rooms();
  handOver(lobby, lobby.state);
}

function confirm(lobby: Lobby, next: LobbyState): void {
  lobby.worldConnection = next.homeRoom ? 'ready' : 'missing';
  if (lobby.connectionNotice) show(lobby, '');
  lobby.confirmedState = next;
  const { ownRoom } = next;
  if (ownRoom?.state !== 'drill' && ownRoom?.state !== 'playing') lobby.openedRoom = '';
  const former = lobby.retainedDrill;
  const drill = ownRoom?.localMode ? { room: ownRoom.id, seed: ownRoom.localSeed ?? 0 } : null;
  lobby.retainedDrill = drill;
  if (former && (former.room !== drill?.room || former.seed !== drill.seed))
    lobby.options.onCloseDrill?.(former);
}

/** Every room once: the player's own before those of his friends, and these before all others. */
function mergeRooms({ ownRoom, homeRoom, followedRooms, rooms }: LobbyState): WorldRoom[] {
  const merged = new Map<string, WorldRoom>();
  for (const room of [ownRoom, homeRoom, ...followedRooms, ...rooms]) {
    if (room && !merged.has(room.id)) merged.set(room.id, room);
  }
  return [...merged.values()];
}

function orderRooms(lobby: Lobby, rooms: WorldRoom[]): WorldRoom[] {
  const { roomOrder, latencies, recentRooms, roomRanks } = lobby;
  lobby.roomOrder = stableRoomOrder(rooms, roomOrder, latencies, recentRooms);
  roomRanks.clear();
  lobby.roomOrder.forEach((id, rank) => void roomRanks.set(id, rank));
  return rooms.sort((a, b) => worldOrder(lobby, a, b));
}

/** Rooms without a rank come last. */
export function worldOrder({ roomRanks }: Lobby, a: WorldRoom, b: WorldRoom): number {
  return (roomRanks.get(a.id) ?? roomRanks.size) - (roomRanks.get(b.id) ?? roomRanks.size);
}

function hasMoved(before: LobbyState | null, { own }: LobbyState): boolean {
  const former = before?.own;
  return Boolean(former) && (former?.room !== own?.room || former?.slot !== own?.slot);
}

/** Takes the player to the battle that he belongs to or watches, once. */
function handOver(lobby: Lobby, { ownRoom, observation, rooms }: LobbyState): void {
  const { onBattle, onObserve } = lobby.options;
  if (!observation) {
    lobby.observedRoom = '';
    const isShared = ownRoom && isFought(ownRoom) && !ownRoom.localMode;
    const room = isShared ? ownRoom.id : missedResult(rooms);
    if (room && onBattle && lobby.openedRoom !== room) enterBattle(lobby, room);
    return;
  }
  const watched = rooms.find(({ id }) => id === observation);
  if (!watched || !isFought(watched)) {
    lobby.observedRoom = '';
    show(lobby, '等待房主开战');
  } else if (onObserve && lobby.observedRoom !== watched.id) {
    // Nobody waits any longer.
    show(lobby, '');
    lobby.observedRoom = watched.id;
    void onObserve(watched.id);
  }
}

/** The room of a battle that was decided without the player. Until he has seen how, his account takes it for open. */
function missedResult(rooms: readonly WorldRoom[]): string | null {
  const last = rememberedWorld();
  const match = globalThis.OrvaneRiVoPersonal?.getAccount?.().currentMatch;
  if (!last || !match?.key.startsWith(last)) return null;
  return rooms.some((room) => room.id === last && isFought(room)) ? null : last;
}

export function isFought({ state }: WorldRoom): boolean {
  return state === 'drill' || state === 'playing';
}

/** From now on the page has this battle, and the lobby doesn't bring it again. */
export function enterBattle(lobby: Lobby, room: string): void {
  lobby.openedRoom = room;
  rememberRoom(lobby, room);
  void lobby.options.onBattle?.(room);
}
