import { openingProgress } from '../../battle/players/openingProgress';
import type { BattleOpening } from '../../network/wire/battlePackets';
import type { OpeningProgress } from '../../records/battleTypes';
import { type Session, sessionTime } from './session';

/** ms in which the players choose their first targets. It never ends sooner. */
export const OPENING_TIME = 5000;

export function remainingOpening(session: Session): number {
  const { openingDeadline } = session;
  if (openingDeadline === null) return OPENING_TIME;
  return Math.min(OPENING_TIME, Math.max(0, openingDeadline - sessionTime(session)));
}

/** How far a player's choice has come. */
export function opening(session: Session, player: string): OpeningProgress | null {
  if (session.openingFinished || session.spectators.has(player)) return null;
  const targets = session.openingTargets.get(player) ?? [];
  return openingProgress(remainingOpening(session), session.openingCount, targets);
}

/** In place of a view, for a page that already shows the opening. */
export function directOpening(session: Session, player: string): BattleOpening | null {
  const { s, options } = session;
  if (!options.directOpening || s.elapsed !== 0 || s.phase !== 'running') return null;
  const networkOpening = opening(session, player);
  const header = networkOpening && options.directOpening(player);
  if (!header) return null;
  const network = { ...header, sequence: ++session.snapshotSequence };
  return { type: 'battle.opening', elapsed: 0, phase: s.phase, network, networkOpening };
}
