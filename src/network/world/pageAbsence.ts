import { stopBattleTimers } from './battleTimers';
import { dropLine, suspend } from './leaveBattle';
import { reportPresence } from './presenceReports';
import { wakeConnection } from './worldConnection';
import { isWorldBattle, type WorldSession } from './worldSession';

/** Hiding the page, leaving it and pausing the app may all come: the first counts. */
export function goToBackground(session: WorldSession, closed = false): void {
  if (session.background) return;
  session.background = true;
  session.bridge.suspendBattle(true);
  if (!isWorldBattle(session.access)) {
    suspend(session, true, closed);
    return;
  }
  // The battle goes on without him, and takes him back.
  dropLine(session);
  stopBattleTimers(session, true);
  reportPresence({ away: true, closed });
}

export function returnToPage(session: WorldSession): void {
  if (session.isHidden() || !session.background) return;
  session.background = false;
  reportPresence({ drill: session.suspendedDrill });
  if (isWorldBattle(session.access)) wakeConnection(session);
  else session.lobby?.wake();
}
