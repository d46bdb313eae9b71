import type { ReconSupport, Team } from '../../records/battleTypes';
import { type Session, seatsOf } from './session';
import { divide } from './squadAllocation';

// A team has one pool of reconnaissance aircraft, with the charges and the clock that count. The players' shares only
// say who may spend them.

/** Shares the pool out anew. */
export function shareRecon(session: Session, team: Team): void {
  const pool = session.teamRecon[team];
  const seats = seatsOf(session, team);
  if (seats.length === 0) return;
  const charges = divide(pool.charges, seats.length);
  const capacity = Math.ceil(pool.capacity / seats.length);
  seats.forEach((player, i) => {
    session.ownRecon.set(player, { ...pool, capacity, charges: charges[i] });
  });
}

/** Hands the charges that have come due to the players in turn. Runs after every tick. */
export function rechargeTeams(session: Session): void {
  rechargeTeam(session, 0);
  rechargeTeam(session, 1);
}

function rechargeTeam(session: Session, team: Team): void {
  const { model, s, teamRecon, reconCursor } = session;
  const pool = teamRecon[team];
  const before = pool.charges;
  model.rechargeRecon(s, pool);
  const shares = sharesOf(session, team);
  for (let gained = pool.charges - before; gained > 0; gained--) {
    const eligible = shares.filter((share) => share.charges < share.capacity);
    if (eligible.length === 0) break;
    eligible[reconCursor[team]++ % eligible.length].charges++;
  }
  for (const share of shares) share.rechargeAt = share.charges < share.capacity ? pool.rechargeAt : null;
}

function sharesOf({ roster, ownRecon }: Session, team: Team): ReconSupport[] {
  const shares: ReconSupport[] = [];
  for (const member of roster) {
    const share = member.team === team && ownRecon.get(member.player);
    if (share) shares.push(share);
  }
  return shares;
}
