/*
 * Leads the player from the battle or the choices before it to the rooms, and back again. An entry
 * puts a running battle to rest, opens the dialog as pending, may ask the host page about the way,
 * then loads the lobby and brings it up to date. Each entry takes a new number from
 * `session.entryEpoch`, which leaving raises too; after a wait the code compares numbers, so an
 * entry that was overtaken no longer touches the dialog. Failures end in one place, which picks
 * what can still be offered.
 */
import { closeDialogs } from '../../page/dialogs';
import type { LobbyHandle } from '../../page/handles/lobbyHandles';
import { reasonOf } from '../../rules/reasonOf';
import { leaveBattle, suspend } from './leaveBattle';
import { loadLobby, mountedLobby } from './lobbyLoading';
import { isUnavailable } from './serviceRequests';
import { isAway, report, type WorldSession } from './worldSession';

/** Where the player wants to find others. */
type Source = string | undefined;

const COVERING = [
  'launchDialog',
  'deploymentDialog',
  'resultDialog',
  'matchActionDialog',
  'delegatedDialog',
  'hostDialog',
];
/** ms in which the service has to take over what the player has chosen. */
const PUSH = 2000;
const NO_SERVER = '服务器暂未连接，可返回战前进行单机游戏';
const ONLY_DIRECT = '世界服务暂未连接，直连仍可使用';

/** Leads the player to the rooms. `checked`: what the host has found out about the way there. */
export async function openLobby(session: WorldSession, source?: Source, checked?: unknown): Promise<void> {
  if (isAway(session)) return;
  const { dialog, lobby, bridge, direct } = session;
  if (source) lobby?.selectSource(source);
  // An entry under way is left to finish; a second one would raise the epoch and cancel it.
  if (dialog.isOpen() && dialog.isPending()) return;
  // Already among the rooms: only the lobby is woken and the chosen source searched again, without
  // a new entry.
  if (dialog.isOpen() && dialog.showsLobby()) {
    lobby?.wake();
    if (source) void lobby?.refreshSource(source, checked);
    return;
  }
  bridge.suspendBattle();
  if (session.access) suspend(session);
  // A battle that the player fights without any service has no access, and rests behind the rooms all the same.
  session.localActive = false;
  // Has to follow `suspend`, which raises the number as well: from 4 it goes to 5 there and to 6
  // here. Taken earlier, this entry would count as overtaken from the start.
  const epoch = ++session.entryEpoch;
  const isCurrent = () => session.entryEpoch === epoch && !isAway(session) && dialog.isOpen();
  lobby?.wake();
  showDialog(session);
  const platform = globalThis.OrvaneRiVoPlatform;
  if (source === 'world' && checked === 'offline' && !direct) {
    platform?.openOfflinePanel?.(NO_SERVER);
    return;
  }
  try {
    // The host is asked only if it hasn't reported yet and the way leads through the service;
    // direct play does without.
    const asksHost = !checked && source !== 'direct' && !direct && platform?.beforeWorld;
    if (asksHost && !(await platform.beforeWorld?.(isCurrent))) {
      // Read from the session once more, as the lobby may have been mounted during the wait.
      session.lobby?.suspend();
      if (isCurrent()) report(session, '暂时无法进入联机大厅，请检查连接后重试');
      return;
    }
    if (isCurrent()) await enter(session, isCurrent, source, checked);
  } catch (error) {
    // The failure of an entry that the player has left or replaced is dropped silently.
    if (isCurrent()) onFailure(session, error);
  }
}

function showDialog({ dialog, lobby }: WorldSession): void {
  closeDialogs(...COVERING);
  dialog.open();
  dialog.setPending(true);
  // A lobby from an earlier visit shows at once; on the first visit the notice stands in its
  // place.
  dialog.showLobby(lobby !== null);
  dialog.returnButton.hidden = false;
  dialog.notice('正在连接大厅');
}

async function enter(
  session: WorldSession,
  isCurrent: () => boolean,
  source: Source,
  checked: unknown,
): Promise<void> {
  const { dialog, direct } = session;
  // `loadLobby` would fail without the service, so these ways take the lobby as soon as it is
  // mounted.
  const needsNoService = direct !== null || source === 'direct' || checked === 'offline';
  const lobby = await (needsNoService ? mountedLobby(session) : loadLobby(session));
  if (!isCurrent()) return;
  if (source) lobby.selectSource(source);
  lobby.wake();
  // Shown before the refresh, so that a slow or failing service doesn't hide direct play.
  if (direct) {
    dialog.showLobby(true);
    direct.setVisible(true);
  }
  await refresh(session, lobby, source, checked);
  if (!isCurrent()) return;
  dialog.setPending(false);
  dialog.showLobby(true);
}

async function refresh(
  session: WorldSession,
  lobby: LobbyHandle,
  source: Source,
  checked: unknown,
): Promise<void> {
  if (source === 'direct') {
    // Not awaited: the search may go on while the rooms are already usable.
    void lobby.refreshSource(source, checked);
    if (checked === 'offline') report(session, ONLY_DIRECT, true);
  } else if (checked === 'offline') {
    report(session, '世界服务暂未连接，可切换附近', true);
  } else if (!session.access) {
    // The preferences are read only after the login, and the room gets them before the dialog
    // stops being pending.
    await session.bridge.whenLoggedIn();
    await lobby.applyDeployment(session.bridge.getPreferences(), PUSH);
  } else {
    // `openLobby` has put any earlier battle to rest, so an access seen here was gained during the
    // entry; the choices before a battle are then not sent.
    await lobby.refresh();
  }
}

function onFailure(session: WorldSession, error: unknown): void {
  const { dialog, lobby, direct } = session;
  const offlinePanel = globalThis.OrvaneRiVoPlatform?.openOfflinePanel;
  const isGone = isUnavailable(error);
  // Direct play comes first, as it goes on without the service. Next comes the host's own panel,
  // if the service is out of reach, and the lobby sleeps behind it. Otherwise the reason is told
  // in the dialog.
  if (direct && lobby) {
    lobby.wake();
    dialog.showLobby(true);
    dialog.returnButton.hidden = true;
    dialog.setPending(false);
    report(session, ONLY_DIRECT, true);
  } else if (isGone && offlinePanel) {
    lobby?.suspend();
    offlinePanel(NO_SERVER);
  } else {
    if (lobby) {
      dialog.showLobby(true);
      dialog.setPending(false);
    }
    report(session, isGone ? '世界服务暂未连接' : `大厅连接失败：${reasonOf(error)}`, true);
  }
}

/** From the rooms back to the choices before a battle, or into the direct battle that goes on. */
export function returnToDeployment(session: WorldSession): void {
  const { dialog, direct, bridge } = session;
  // An entry that is still waiting finds itself overtaken and can't show the rooms again.
  session.entryEpoch++;
  dialog.setPending(false);
  direct?.setVisible(false);
  dialog.close();
  const client = globalThis.OrvDirectGame?.direct?.client;
  if (client?.active && client.ready) bridge.resumeNetwork();
  else bridge.returnDeployment();
}

/** Out of the battle and among the rooms. */
export function returnToLobby(session: WorldSession): void {
  // `access` is taken out beforehand, as `suspend` clears it in the session and the way back
  // depends on whether the battle was local.
  const { access, bridge, panel, address } = session;
  if (access) {
    suspend(session);
    if (access.local) bridge.returnLocalLobby();
    else bridge.returnHome();
    panel.hide();
    address.clear();
  }
  void openLobby(session);
}

/** The player gives a battle up that he can't reach. */
export function giveUp(session: WorldSession): void {
  session.retries = false;
  // Unlike `suspend`, this closes the line with the code for leaving for good, so the battle
  // doesn't wait for him.
  leaveBattle(session);
  session.bridge.returnHome();
  void openLobby(session);
}
