import { isOpen } from '../../page/dialogs';
import type { AccessTicket } from '../../page/handles/sessionHandles';
import { LEFT_FOR_GOOD } from '../closeCodes';
import { stopBattleTimers } from './battleTimers';
import { reportPresence } from './presenceReports';
import { isAway, restLine, silence, type WorldSession } from './worldSession';

/** Ends the connection to the battle for good. With `cancelEntry` the player is on no way into another one either. */
export function leaveBattle(session: WorldSession, cancelEntry = true): void {
  if (cancelEntry) session.entryEpoch++;
  dropLine(session, LEFT_FOR_GOOD);
  forgetBattle(session);
}

function forgetBattle(session: WorldSession): void {
  session.choosing = false;
  session.access = null;
  session.commands.forget();
  session.localActive = false;
  session.panel.hide();
  stopBattleTimers(session);
  const choosesRoom = session.dialog.isOpen() || isOpen('deploymentDialog');
  if (!isAway(session) && choosesRoom) session.lobby?.wake();
  session.address.clear();
}

/** Closes the line; what was on its way stays with the commands. Without a code the battle waits for the player. */
export function dropLine(session: WorldSession, code?: number): void {
  session.connectEpoch++;
  silence(session, 'reconnect');
  restLine(session);
  session.ready = false;
  session.socket?.drop(code);
  session.socket = null;
}

/**
 * The player goes to the lobby, or the page goes away: he may come back, also to one that was `closed`. Answers the battle
 * that he was in.
 */
export function suspend(session: WorldSession, away = false, closed = false): AccessTicket | null {
  const previous = session.access ?? session.suspendedDrill;
  session.suspendedDrill = previous?.local ? previous : null;
  silence(session, 'deployment');
  session.entryEpoch++;
  dropLine(session);
  forgetBattle(session);
  reportPresence({ away, closed, drill: previous });
  return previous;
}
