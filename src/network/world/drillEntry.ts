import type { AccessTicket } from '../../page/handles/sessionHandles';
import { stopBattleTimers } from './battleTimers';
import { dropLine, leaveBattle } from './leaveBattle';
import { reportPresence } from './presenceReports';
import { isAway, report, type WorldSession } from './worldSession';

/** Begins a battle that the page computes itself, for a room of the lobby. */
export async function startDrill(session: WorldSession, ticket: AccessTicket): Promise<void> {
  if (isAway(session)) return;
  dropLine(session);
  session.choosing = false;
  session.commands.forget();
  const access = { ...ticket, local: true, spectator: false };
  takeDrill(session, access);
  reportPresence({ active: true, drill: access });
  stopBattleTimers(session, true);
  try {
    // One that was saved takes a moment, in which there is nothing to see behind the rooms.
    await session.bridge.startLocal(access);
  } catch (error) {
    leaveBattle(session, false);
    session.lobby?.wake();
    throw error;
  }
  session.dialog.close();
  report(session, '本地演习已开始 · 服务器不参与实时计算');
}

/** Else the room would offer it for ever, and let no guest in. Another page may have begun the next one there. */
export function endHomeDrill({ lobby, request }: WorldSession, seed?: number): void {
  const home = lobby?.getState()?.homeRoom;
  if (!home?.id || !home.localMode) return;
  const url = `/api/lobby/rooms/${encodeURIComponent(home.id)}/close-drill`;
  // Without the service there is nobody to be let in either.
  request(url, { method: 'POST', data: { seed: seed ?? home.localSeed } }).catch(() => {});
}

/** The page has brought a drill back by itself. */
export function resumeDrill(session: WorldSession, access: AccessTicket): void {
  takeDrill(session, { ...access, local: true, detached: true, spectator: false });
}

function takeDrill(session: WorldSession, access: AccessTicket): void {
  session.access = access;
  session.suspendedDrill = null;
  session.ready = true;
  session.localActive = true;
}
