import type { RosterMember } from '../../records/battleTypes';
import { type Session, seatsOf } from './session';

/** A team gives up when all its players want to, also those who are away. */
export function voteSurrender(session: Session, { player, team, name }: RosterMember): unknown {
  const { model, s, context, surrenderVotes } = session;
  surrenderVotes.add(player);
  const seats = seatsOf(session, team);
  if (seats.every((seat) => surrenderVotes.has(seat)) && s.phase === 'running' && !s.finale) {
    s.bases[team].capturedBy = team === 0 ? 1 : 0;
    model.evaluateMatch(s);
    if (s.result) s.result.reason = 'surrender';
    return undefined;
  }
  const message = `${name ?? ''}已请求投降，队伍全员同意后结束本局`;
  for (const seat of seats) context.sendTo(seat, { type: 'battle.notice', message });
  return undefined;
}
