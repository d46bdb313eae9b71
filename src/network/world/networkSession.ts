import { frameKeys } from '../../battle/players/frameColumns';
import { isOpen } from '../../page/dialogs';
import type { NetworkSessionApi } from '../../page/handles/sessionHandles';
import { reasonOf } from '../../rules/reasonOf';
import type { GameBridge } from '../gameBridge';
import { createBattleChat } from './battleChat';
import { openBattleSocket } from './battleSocket';
import { stopBattleTimers } from './battleTimers';
import { pageClock } from './clock';
import { dropLine } from './leaveBattle';
import { createLobbyFrame } from './lobbyDialog';
import { giveUp, openLobby, returnToDeployment } from './lobbyEntry';
import { loadLobby } from './lobbyLoading';
import { lobbyOptions } from './lobbyOptions';
import { offlineSession } from './offlineSession';
import { goToBackground, returnToPage } from './pageAbsence';
import { bindEntries } from './pageEntries';
import { createRecoveryPanel } from './recoveryPanel';
import { askedRoom, roomAddress } from './roomAddress';
import { requestJSON, statusOf } from './serviceRequests';
import { sessionTable } from './sessionTable';
import { commandOrder } from './tapToCommand';
import { joinRoom, retryNow, wakeConnection } from './worldConnection';
import { createWorldSession, report, silence, type WorldSession } from './worldSession';

/** ms. */
const ASK_AGAIN = 3000;

/** Opens the page's way to other players. It lives as long as the page. */
export function mount(bridge: GameBridge): NetworkSessionApi {
  const platform = globalThis.OrvaneRiVoPlatform;
  const api =
    platform?.offline && platform.mountOffline
      ? offlineSession(platform.mountOffline(bridge))
      : mountSession(bridge);
  // The spread comes first, so members that others have put on this object stay, while the ones
  // named here replace older ones.
  globalThis.OrvDirectGame = {
    ...globalThis.OrvDirectGame,
    bridge,
    api,
    keys: frameKeys,
    // Here commandOrder gets a small object with bridge, send and report instead of a world
    // session. Messages go to the bridge's status under the name for direct play.
    order: (send, state, point, placement) => {
      const direct = { bridge, send, report: (text: string) => bridge.status('直连', text) };
      return commandOrder(direct, state, point, placement);
    },
  };
  // Listeners run during this call, so the global object has to be complete before it.
  window.dispatchEvent(new Event('orv-network-mounted'));
  return api;
}

function mountSession(bridge: GameBridge): NetworkSessionApi {
  globalThis.OrvaneRiVoPlatform?.mountInfo?.(bridge);
  // These callbacks name session before it is declared. That works because the panel calls them
  // only on a press, when the constant below has its value.
  const panel = createRecoveryPanel({
    retry: () => retryNow(session),
    toLobby: () => giveUp(session),
    dismissed: () => report(session, '正在重新连接'),
  });
  const chat = createBattleChat((text) => report(session, text));
  const session: WorldSession = createWorldSession(bridge, {
    clock: pageClock,
    request: requestJSON,
    openSocket: openBattleSocket,
    isHidden: () => document.hidden,
    panel,
    chat,
    dialog: createLobbyFrame(
      () => returnToDeployment(session),
      () => session.direct?.setVisible(false),
    ),
    address: roomAddress,
  });
  // The options close over the session, so they can only be set once it exists. Building the lobby
  // fails with a RequestFailure while they are missing, so this has to come before anything loads
  // it.
  session.lobbyOptions = lobbyOptions(session);
  const removeEntries = bindEntries(session, chat);
  const stopListening = listen(session);
  void enterAsked(session);
  return sessionTable(session, () => {
    close(session);
    stopListening();
    removeEntries();
    chat.remove();
    panel.remove();
  });
}

/** The connection hears of a page that goes before the page itself does. */
function listen(session: WorldSession): () => void {
  const pause = () => goToBackground(session);
  const resume = () => returnToPage(session);
  // One list serves both adding and removing, because removeEventListener needs the very function
  // that was added. Going away may fire more than one of these, which goToBackground tolerates.
  // The prompts event hides the panel only when its detail is exactly false.
  const listeners: [EventTarget, string, (event: Event) => void][] = [
    [window, 'online', () => wakeConnection(session)],
    [window, 'orvane-native-pause', pause],
    [window, 'orvane-native-resume', resume],
    [document, 'visibilitychange', () => (document.hidden ? pause() : resume())],
    [window, 'pagehide', () => goToBackground(session, true)],
    [window, 'orv-prompts', (event) => (event as CustomEvent).detail === false && session.panel.hide()],
  ];
  for (const [target, type, listener] of listeners) target.addEventListener(type, listener);
  return () => {
    for (const [target, type, listener] of listeners) target.removeEventListener(type, listener);
  };
}

/** The lobby is there before its player wants to see it: friends may ask for him. */
async function enterAsked(session: WorldSession): Promise<void> {
  const { room, spectator, lobby } = askedRoom();
  // The dialog opens whether or not a room is asked for, and doesn't wait for the lobby's answer
  // below.
  if (lobby) session.clock.after(0, () => void openLobby(session));
  // The order of the two tests matters: the lobby is to be loaded even when no room is asked for.
  // With the room tested first, a plain visit would never load it here.
  if (!(await hasAnswered(session)) || !room) return;
  try {
    await joinRoom(session, room, spectator);
  } catch (error) {
    report(session, reasonOf(error));
  }
}

/** Asks a lobby that gives no answer again while the player sees the first screen: his battle may wait for him there. */
async function hasAnswered(session: WorldSession): Promise<boolean> {
  try {
    await loadLobby(session);
    return true;
  } catch (error) {
    if (!session.localActive) report(session, `大厅连接失败：${reasonOf(error)}`);
    // A failure that carries a status ends the asking, a 503 as much as a 404. Having no
    // connection or running into the timeout leaves the status undefined and leads to another try
    // 3000 ms later.
    if (statusOf(error) !== undefined) return false;
  }
  await new Promise<void>((resolve) => void session.clock.after(ASK_AGAIN, resolve));
  // Tested after the pause, since the session may have been closed or the first screen left
  // meanwhile. A new round can succeed because mountedLobby forgets a mount that failed.
  return !session.disposed && isOpen('launchDialog') && hasAnswered(session);
}

function close(session: WorldSession): void {
  // Has to be set while other work may still be waiting: mount in lobbyLoading and hasAnswered
  // look at it after their waits, and stop instead of going on with a closed session.
  session.disposed = true;
  session.entryEpoch++;
  dropLine(session);
  silence(session, 'deployment');
  stopBattleTimers(session);
  // These are the stop functions that shareVoiceButtons collected for the copies of the lobby's
  // voice buttons.
  for (const stop of session.mirrors) stop();
  session.lobby?.dispose();
  session.commands.forget();
  session.dialog.dialog.remove();
}
