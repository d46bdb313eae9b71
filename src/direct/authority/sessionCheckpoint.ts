import type { Checkpoint } from '../../battle/state/checkpoint';
import type { PerTeam, ReconSupport } from '../../records/battleTypes';
import { beginCountdown } from './openingDeployment';
import { remainingOpening } from './openingProgress';
import { giveFormation } from './seatOwnership';
import { formationsOf, type Session } from './session';

/** The tables by player that a saved battle keeps. */
const PERSISTENT_MAPS = [
  'owners',
  'formOwners',
  'controls',
  'alertOwners',
  'markers',
  'desiredCounts',
  'ownFire',
  'ownRecon',
  'openingTargets',
] as const satisfies readonly (keyof Session)[];

/**
 * A shared battle as it can be saved. It holds the living battle and no copies: store it at once and whole, in one
 * structured clone. Guns and players share their fire missions, and only so do they go on sharing them.
 */
export interface DirectCheckpoint {
  model: Checkpoint;
  maps: Pick<Session, (typeof PERSISTENT_MAPS)[number]>;
  votes: ReadonlySet<string>;
  teamRecon: PerTeam<ReconSupport>;
  reconCursor: PerTeam<number>;
  tickCount: number;
  carry: number;
  snapshotSequence: number;
  openingFinished: boolean;
  /** ms of the opening that are left. */
  remaining: number;
}

export function checkpoint(session: Session): DirectCheckpoint | null {
  const model = session.model.checkpoint(session.s);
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
  beginCountdown(session, saved.remaining);
}

/** They last two seconds of the session's clock, and that begins anew: in a long battle they would stay for long. */
function forgetSignals({ markers, alertOwners }: Session): void {
  for (const [markerId, { expiresAt }] of markers) {
    if (expiresAt === undefined) continue;
    markers.delete(markerId);
    alertOwners.delete(markerId);
  }
}

function refill(map: Map<string, unknown>, saved: ReadonlyMap<string, unknown>): void {
  map.clear();
  for (const [key, value] of saved) map.set(key, value);
}
