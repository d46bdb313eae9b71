import type { RosterMember } from '../../records/battleTypes';
import type { SeatCommand, Session } from './session';

/** What only its sender hears of: the battle has a reason, and goes on. */
export class Refusal {
  constructor(
    readonly kind: string,
    readonly message: string,
  ) {}
}

/** He names what he had a moment ago: the order was on its way when it fell, merged or was grouped anew. */
export const LATE = new Refusal('late', '目标已变化，请重新下令');

/**
 * Answers the result, or a refusal. It throws at what no page of ours sends in ordinary play, before anything has
 * changed.
 */
export type CommandHandler = (session: Session, seat: RosterMember, command: SeatCommand) => unknown;

/** Whether this was once the player's: a formation, a launcher or a marker. */
export function wasHis({ formerHoldings }: Session, player: string, id: unknown): boolean {
  return typeof id === 'string' && (formerHoldings.get(player)?.has(id) ?? false);
}
