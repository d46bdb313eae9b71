import { refreshChat } from '../chat/refreshChat';
import { measure } from '../clicks/roomLatency';
import { syncDirectVisibility } from '../direct/directVisibility';
import { cancelSourceWork } from '../direct/roomSources';
import { isResting, type Lobby } from '../lobby';
import { refreshRooms } from './refreshRooms';
import { isFought } from './render';

const POLL = 1500;
const CHAT_POLL = 1800;

/** The lobby is in sight again: it follows its rooms from now on. */
export function wake(lobby: Lobby): void {
  const { disposed, options, surroundings } = lobby;
  if (disposed || surroundings.isHidden()) return;
  lobby.inBattle = false;
  lobby.display.voiceOutput();
  lobby.suspended = false;
  syncDirectVisibility(lobby);
  lobby.display.direct();
  if (!options.online) return;
  lobby.pollTimer ??= surroundings.clock.every(POLL, () => poll(lobby));
  lobby.chatTimer ??= surroundings.clock.every(CHAT_POLL, () => void refreshChat(lobby));
}

export interface RestOptions {
  /** The player goes into a battle, and not away. */
  battle?: boolean;
  /** He fights there himself, with others. */
  shared?: boolean;
}

export function suspend(lobby: Lobby, { battle = false, shared = false }: RestOptions = {}): void {
  const { state, options, voice, directProvider } = lobby;
  cancelSourceWork(lobby);
  lobby.suspended = true;
  lobby.refreshEpoch += 1;
  // Whoever comes back from a battle isn't taken there again. A room that still waits will bring him to its next one.
  if (state?.ownRoom && isFought(state.ownRoom)) lobby.openedRoom = state.ownRoom.id;
  stopTimers(lobby);
  lobby.pressing = false;
  lobby.deferredRender = null;
  lobby.directDeferred = false;
  lobby.inBattle = battle;
  lobby.display.voiceOutput();
  lobby.display.rest();
  if (!battle) {
    voice.stop();
    if (!options.isBattleActive()) directProvider?.stopVoice();
  } else if (shared && lobby.worldSelected && state?.own && !state.observation) {
    void voice.listen();
  }
  directProvider?.setVisible(false);
}

function poll(lobby: Lobby): void {
  const { state, options, selection } = lobby;
  syncDirectVisibility(lobby);
  if (isResting(lobby) || options.isBattleActive() || !options.isVisible()) return;
  const rooms = state?.rooms ?? [];
  if (rooms.length > 0) {
    lobby.probeIndex = (lobby.probeIndex + 1) % rooms.length;
    void measure(lobby, rooms[lobby.probeIndex].id);
  }
  for (const room of selection.keys()) void measure(lobby, room);
  if (!lobby.busy && !lobby.reconnectUntil) void refreshRooms(lobby);
}

function stopTimers(lobby: Lobby): void {
  lobby.pollTimer?.stop();
  lobby.chatTimer?.stop();
  lobby.pollTimer = null;
  lobby.chatTimer = null;
}
