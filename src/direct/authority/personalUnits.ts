import type { RosterMember } from '../../records/battleTypes';
import { profileFor } from '../../rules/loadout/actorPersonalisation';
import type { SeatCommand, Session } from './session';

/** A player brings his units along with his first target; later ones change nothing. */
export function equip(session: Session, { player, team }: RosterMember, { personal }: SeatCommand): void {
  const { model, s, equipped } = session;
  if (!personal || equipped.has(player)) return;
  model.applyPersonal(s, team, player, personal, true);
  equipped.add(player);
  session.looks++;
}

/** Carries a command out, and notes when its player looks different afterwards. */
export function watchLooks(
  session: Session,
  player: string,
  { type }: SeatCommand,
  carryOut: () => void,
): void {
  const paint = paintOf(session, player);
  const icon = iconOf(session, player);
  try {
    carryOut();
  } finally {
    // An order that is thrown out may have left its paint behind.
    if (type === 'battle.order' && paintOf(session, player) !== paint) session.looks++;
    if (iconOf(session, player) !== icon) session.icons++;
  }
}

function paintOf({ s }: Session, player: string): string {
  return JSON.stringify(profileFor(s, player)?.paint ?? null);
}

/** The picture that he has put in place of his flag. */
export function iconOf({ s }: Session, player: string): string | null {
  return profileFor(s, player)?.factionIcon ?? null;
}
