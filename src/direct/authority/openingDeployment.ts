/*
 * Holds the battle back while players choose their first targets, then gives all of them their
 * orders at once. `beginCountdown` sets the deadline a single time; `waitForOpening` has to be
 * called again and again, as the call that finds the deadline passed is what completes the
 * opening. Without a deadline it waits on.
 */
import { giveOpeningOrders } from '../../battle/players/openingOrders';
import { OPENING_TIME } from './openingProgress';
import { sendViews } from './seatDelivery';
import { type Session, sessionTime, wallTime } from './session';

/** True while the players still choose; the call that comes too late for that sends everybody off. */
export function waitForOpening(session: Session): boolean {
  if (session.openingFinished) return false;
  const { openingDeadline } = session;
  if (openingDeadline !== null && sessionTime(session) >= openingDeadline) completeOpening(session);
  return !session.openingFinished;
}

/** The first player to come starts the countdown. */
export function beginCountdown(session: Session, remaining = OPENING_TIME): void {
  if (!session.openingFinished) session.openingDeadline ??= sessionTime(session) + remaining;
}

function completeOpening(session: Session): void {
  const { model, s, controls, formOwners, openingTargets } = session;
  for (const { player, team } of session.roster) {
    // Teams are 0 and 1, so this is the other side's base, towards which the heading below points.
    const enemy = model.BASES[1 - team];
    giveOpeningOrders(s, {
      team,
      owned: ({ id }) => formOwners.get(id) === player,
      targets: openingTargets.get(player) ?? [],
      controls: controls.get(player) ?? s.eraControls,
      heading: (_, { x, y }) => Math.atan2(enemy.y - y, enemy.x - x),
    });
  }
  session.openingFinished = true;
  openingTargets.clear();
  // Time measuring starts afresh, so that the wait isn't carried into the battle.
  session.lastWall = wallTime();
  session.carry = 0;
  sendViews(session, session.context.players());
}
