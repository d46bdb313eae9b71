/*
 * Asks the service again and again whether the last battle can be fought once more, and connects
 * as soon as it answers with a ticket instead of a pending state. The wait ends quietly when the
 * player has moved on, and with an error when the time is up. A failed request isn't caught here
 * and reaches the caller.
 */
import { isOpen } from '../../page/dialogs';
import type { AccessTicket } from '../../page/handles/sessionHandles';
import { fieldsOf } from '../../rules/outsideRecord';
import { connect } from './worldConnection';
import { isAway, isWorldBattle, type WorldSession } from './worldSession';

/** ms. */
const REMATCH_CONSENT_MS = 40_000;
const PAUSE = 1800;
const TIMEOUT = 4000;

/** Of those who watch nobody can want the battle once more. */
export function canRematch({ access }: WorldSession): boolean {
  return isWorldBattle(access) && !access.spectator;
}

/** Waits until all players want to fight once more. False: this one has gone on to something else. */
export async function rematch(session: WorldSession, progress: (text: string) => void): Promise<boolean> {
  const { access: previous, clock, request } = session;
  if (!previous || !canRematch(session)) return false;
  const deadline = clock.now() + REMATCH_CONSENT_MS;
  const url = `/api/lobby/rooms/${encodeURIComponent(previous.room)}/rematch`;
  // Compares the ticket object itself, so a new ticket ends the wait even if it is for the same
  // room.
  const isWanted = () => !isAway(session) && isOpen('resultDialog') && session.access === previous;
  // The deadline is only looked at before a request. One sent after 39 s may take its full 4 s,
  // and a ticket that arrives at 43 s still counts.
  while (isWanted() && clock.now() < deadline) {
    const answer = fieldsOf(await request(url, { method: 'POST', data: {}, timeout: TIMEOUT }));
    // The player may have left the result during the request. Connecting now would pull him out of
    // what he does instead.
    if (!isWanted()) return false;
    if (!answer.pending) {
      connect(session, answer as AccessTicket);
      return true;
    }
    progress(waitingFor(answer));
    await new Promise<void>((resolve) => clock.after(PAUSE, resolve));
  }
  // The loop also ends when the player has gone; only one who still waits is told of the timeout.
  if (isWanted()) throw new Error('等待确认超时，请再试一次');
  return false;
}

function waitingFor({ players, ready }: Readonly<Record<string, unknown>>): string {
  return players ? `等待原局玩家确认 ${ready}/${players}` : '服务器正在确认上一局结果';
}
