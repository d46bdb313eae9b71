import { isOpen } from '../../page/dialogs';
import type { LobbyState } from '../../page/handles/lobbyHandles';
import { writeReadout } from '../../page/writeChanges';
import { reasonOf } from '../../rules/reasonOf';
import { stopBattleTimers } from './battleTimers';
import { leaveBattle } from './leaveBattle';
import { loadLobby } from './lobbyLoading';
import { isUnavailable } from './serviceRequests';
import { isAway, isWorldBattle, report, ring, silence, type WorldSession } from './worldSession';

/** ms after the last change of the player's choices. */
const QUIET = 250;

/** Starts a battle in the player's own room; without a service he fights alone. Whoever asks twice waits for the same start. */
export function startHome(session: WorldSession): Promise<void> {
  session.homeStart ??= start(session).finally(() => {
    session.homeStart = null;
  });
  return session.homeStart;
}

async function start(session: WorldSession): Promise<void> {
  silence(session, 'deployment');
  const epoch = ++session.entryEpoch;
  const isCurrent = () => session.entryEpoch === epoch && !isAway(session);
  try {
    const lobby = await loadLobby(session);
    if (!isCurrent()) return;
    lobby.wake();
    await lobby.startHome(session.bridge.getPreferences(), isCurrent);
  } catch (error) {
    if (!isCurrent()) return;
    if (!isUnavailable(error) || hasNetworkRoom(session)) throw error;
    fightAlone(session);
  }
}

function fightAlone(session: WorldSession): void {
  leaveBattle(session);
  stopBattleTimers(session, true);
  session.suspendedDrill = null;
  session.localActive = true;
  session.dialog.close();
  writeReadout('serverLatency', '单机');
  report(session, '服务器暂未连接，已进入单机游戏');
  session.bridge.startLocal();
}

/** Others are involved: then the player can't just go and fight alone. */
function hasNetworkRoom({ access, lobby }: WorldSession): boolean {
  const state: LobbyState = lobby?.getState() ?? {};
  const { homeRoom, own, observation, player } = state;
  if (isWorldBattle(access) || observation) return true;
  if (own?.room && own.room !== homeRoom?.id) return true;
  if (!homeRoom) return false;
  const isOwnBattle = homeRoom.state === 'waiting' || homeRoom.localMode === true;
  const hasGuest = homeRoom.seats?.some((seat) => seat?.player && seat.player !== player);
  return !isOwnBattle || hasGuest === true;
}

/** Brings the player's room in step with what he chooses before a battle. */
export function syncDeployment(session: WorldSession): void {
  const push = async () => {
    const { homeStart, lobby, access, localActive } = session;
    if (homeStart) return;
    // The end of a battle sends the lobby to sleep, and asleep it would miss the answer to this very push.
    if (!access && !localActive && isOpen('deploymentDialog')) lobby?.wake();
    try {
      await lobby?.applyDeployment(session.bridge.getPreferences());
    } catch (error) {
      report(session, reasonOf(error));
    }
  };
  ring(
    session,
    'deployment',
    session.clock.after(QUIET, () => void push()),
  );
}
