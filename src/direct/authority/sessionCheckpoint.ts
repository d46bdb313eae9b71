/*
 * Saves what a session keeps beside its battle and puts it back later. Taking a checkpoint joins
 * the model's own save with the session's maps, votes, counters and the time left of the opening.
 * Restoring doesn't read the saved model: the battle itself must be in place already, and only the
 * bookkeeping around it is filled in here.
 */
import { beginCountdown } from './openingDeployment';
import { remainingOpening } from './openingProgress';
import { giveFormation } from './seatOwnership';
import { type DirectCheckpoint, formationsOf, PERSISTENT_MAPS, type Session } from './session';

export function checkpoint(session: Session): DirectCheckpoint | null {
  const model = session.model.checkpoint(session.s);
  // Without a save of the battle the bookkeeping is worth nothing, so there is no checkpoint at
  // all.
  if (!model) return null;
  const { teamRecon, reconCursor, tickCount, carry, snapshotSequence, openingFinished } = session;
  return {
    model,
    maps: Object.fromEntries(
      PERSISTENT_MAPS.map((name) => [name, session[name]]),
    ) as DirectCheckpoint['maps'],
    votes: session.surrenderVotes,
    teamRecon,
    reconCursor,
    tickCount,
    carry,
    snapshotSequence,
    openingFinished,
    remaining: remainingOpening(session),
  };
}

/** Puts everything back that the players had. Their commands are counted anew. */
export function restore(session: Session, saved: DirectCheckpoint): void {
  for (const name of PERSISTENT_MAPS) refill(session[name] as Map<string, unknown>, saved.maps[name]);
  forgetSignals(session);
  for (const player of saved.votes) session.surrenderVotes.add(player);
  for (const team of [0, 1] as const) {
    session.teamRecon[team] = saved.teamRecon[team];
    session.reconCursor[team] = saved.reconCursor[team];
    for (const f of formationsOf(session, team)) {
      const owner = session.formOwners.get(f.id);
      if (owner !== undefined) giveFormation(session, f, owner);
    }
  }
  session.tickCount = saved.tickCount;
  session.carry = saved.carry;
  session.snapshotSequence = saved.snapshotSequence;
  session.openingFinished = saved.openingFinished;
  session.openingDeadline = null;
  // The save holds the time left and no deadline, so the old deadline is dropped first and the
  // countdown starts from what remained.
  beginCountdown(session, saved.remaining);
}

/** They last two seconds of the session's clock, and that begins anew: in a long battle they would stay for long. */
function forgetSignals({ markers, alertOwners }: Session): void {
  for (const [markerId, { expiresAt }] of markers) {
    // Markers without an expiry stay.
    if (expiresAt === undefined) continue;
    markers.delete(markerId);
    alertOwners.delete(markerId);
  }
}

function refill(map: Map<string, unknown>, saved: ReadonlyMap<string, unknown>): void {
  // The map is emptied and filled in place, so whoever holds a reference to it sees the restored
  // entries.
  map.clear();
  for (const [key, value] of saved) map.set(key, value);
}
