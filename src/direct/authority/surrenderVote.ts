import type { RosterMember, Team } from '../../records/battleTypes';
import { waitForOpening } from './openingDeployment';
import { memberOf, type Session, seatsOf } from './session';

/** Seconds in which every closing scene is over. */
const FINALE = 10;

/** A team gives up when all its players want to, also those who are away. */
export function voteSurrender(session: Session, { player, team, name }: RosterMember): unknown {
  const { s, context, surrenderVotes } = session;
  surrenderVotes.add(player);
  const seats = seatsOf(session, team);
  if (seats.every((seat) => surrenderVotes.has(seat)) && s.phase === 'running' && !s.finale) {
    surrender(session, team);
    return undefined;
  }
  const message = `${name ?? ''}已请求投降，队伍全员同意后结束本局`;
  for (const seat of seats) context.sendTo(seat, { type: 'battle.notice', message });
  return undefined;
}

/** The player's side gives up without a vote, since nobody is left to fight. */
export function giveUp(session: Session, player: string): void {
  const { model, s } = session;
  const seat = memberOf(session, player);
  if (!seat || s.result || waitForOpening(session)) return;
  // It has decided the battle already, but without players it stands still.
  if (s.finale) model.advance(s, FINALE);
  if (!s.result) surrender(session, seat.team);
}

function surrender({ model, s }: Session, team: Team): void {
  s.bases[team].capturedBy = team === 0 ? 1 : 0;
  model.evaluateMatch(s);
  if (s.result) s.result.reason = 'surrender';
}
