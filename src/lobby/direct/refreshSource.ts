/*
 * Switches the lobby between the rooms of nearby devices and those of the world service, and loads
 * what the choice needs. A press comes in at chooseRoomSource, which hands over to refreshSource
 * or, where direct rooms run, changes the room mode and looks for devices. A selection raises
 * lobby.sourceEpoch, which refreshSource compares after its waits for the world, so that an
 * overtaken answer changes nothing.
 */
import { failureWords } from '../../direct/client/failureWords';
import { type RoomMode, roomMode, setRoomMode } from '../../page/roomMode';
import { reasonOf } from '../../rules/reasonOf';
import { isResting, type Lobby } from '../lobby';
import { show } from '../notice';
import { listPlayers, withdraw } from '../pairing/worldAdverts';
import { initialize, refreshRooms } from '../service/refreshRooms';
import { isInSight, runsDirectRooms } from './directVisibility';
import { selectSource } from './roomSources';

/** ms that the player waits for the way into the world. */
const WAY_TO_WORLD = 8000;

/** Selects a source and loads its rooms. `checked`: what is known already of the way to the world. */
export async function refreshSource(lobby: Lobby, source: string, checked?: unknown): Promise<void> {
  selectSource(lobby, source);
  // Read after selectSource, which raises sourceEpoch; a number taken before it would make
  // current() false from the start.
  const { options, directProvider, sourceEpoch } = lobby;
  const current = () => lobby.sourceEpoch === sourceEpoch && isInSight(lobby);
  if (!current()) return;
  try {
    if (source === 'direct') {
      await directProvider?.refresh?.();
      return;
    }
    const outcome = checked || (await askWorld(lobby, current));
    if (!current() || outcome === 'loading') return;
    // An "online" answer counts only if the lobby itself is online. "offline" ends as 'failed'
    // here; "closed" alone keeps its own name.
    if (outcome !== 'online' || !options.online) {
      lobby.worldConnection = outcome === 'closed' ? 'closed' : 'failed';
      lobby.display.direct();
      return;
    }
    await initialize(lobby);
    if (current()) await refreshRooms(lobby, { reset: true, strict: true, current });
  } catch (failure) {
    // A failure that comes after another selection is dropped, or its notice would cover the newer
    // source.
    if (!current()) return;
    show(lobby, source === 'world' ? '未连接或异常' : reasonOf(failure) || '直连检查失败', true);
  }
}

/** "online", "closed", "offline", or "loading" while the page is changed for another build. */
export async function askWorld({ options }: Lobby, ...question: unknown[]): Promise<unknown> {
  if (options.checkWorld) return options.checkWorld(...question);
  return options.online ? 'online' : 'offline';
}

/** "附近" and "世界". */
export async function chooseRoomSource(lobby: Lobby, { target }: Event): Promise<void> {
  const button = target instanceof Element ? target.closest<HTMLButtonElement>('[data-source-filter]') : null;
  if (!button) return;
  const source = button.dataset.sourceFilter === 'world' ? 'world' : 'direct';
  const { options, directProvider } = lobby;
  const session = globalThis.OrvDirectGame?.api;
  if (!directProvider && source === 'direct' && session) {
    // They may have a page of their own, to which it leads.
    void session.open(source);
    return;
  }
  if (!directProvider || !runsDirectRooms(lobby)) {
    void refreshSource(lobby, source);
    return;
  }
  if (button.disabled || lobby.directBusy || lobby.joining) return;
  if (!options.online && source === 'world') {
    await goToWorld(lobby);
    return;
  }
  if (source !== roomMode() && !changeRoomMode(lobby, source)) return;
  // Both modes select 'direct' on this path, even after a press of "世界"; the room mode set above
  // makes the difference.
  selectSource(lobby, 'direct');
  // Neither call is awaited: the players are listed at once, and again by findDevices when the
  // provider has refreshed.
  void findDevices(lobby);
  void listPlayers(lobby);
}

async function goToWorld(lobby: Lobby): Promise<void> {
  show(lobby, '正在连接世界平台');
  const current = () => !isResting(lobby) && lobby.options.isDirectVisible();
  const outcome = await askWorld(lobby, current, 'world', WAY_TO_WORLD, true).catch(() => 'offline');
  if (outcome !== 'loading') show(lobby, '暂时连不上世界平台，可继续附近直连');
}

function changeRoomMode(lobby: Lobby, source: RoomMode): boolean {
  // With 2 members the switch is refused; with 1, or without a room, it goes on unless a battle
  // runs.
  if ((lobby.directOwn?.members ?? 0) > 1 || lobby.options.isBattleActive()) {
    show(lobby, '请先离开当前房间再切换');
    return false;
  }
  lobby.sourceGeneration += 1;
  withdraw(lobby);
  lobby.publicRooms = [];
  lobby.moreConnections = false;
  setRoomMode(source);
  lobby.directProvider?.setWorld?.(source === 'world');
  // Comes last, because dispatchEvent runs its listeners at once and they should meet the new
  // mode.
  window.dispatchEvent(new Event('orv-room-source'));
  return true;
}

async function findDevices(lobby: Lobby): Promise<void> {
  try {
    await lobby.directProvider?.refresh?.();
    await listPlayers(lobby);
  } catch (failure) {
    // Caught here, as chooseRoomSource doesn't wait for this promise.
    show(lobby, failureWords(failure));
  }
}
