import { type Control, sendControl } from './controlMessages';
import type { RoomSession } from './roomTypes';

/** This player leaves the running battle for good: the others have won. */
export function depart(session: RoomSession): void {
  if (session.state !== 'battle' || !session.localPlayer) return;
  if (session.hostSide) {
    spreadDeparture(session, session.localPlayer);
    return;
  }
  try {
    sendControl(session, session.hostLink, { type: 'direct.depart' });
  } catch {
    // Without his link he is gone for the others anyway.
  }
}

/** The host tells everybody who has left. */
export function spreadDeparture(session: RoomSession, leaver: string): void {
  const left = teamOf(session, leaver);
  if (left === undefined) return;
  const winner = 1 - left;
  for (const { link } of [...session.guests.values()]) {
    try {
      sendControl(session, link, { type: 'direct.depart', winner, leaver });
    } catch (error) {
      link?.close((error as Error).message);
    }
  }
  if (leaver !== session.localPlayer) tellDeparture(session, winner);
}

export function hearDeparture(session: RoomSession, { winner, leaver }: Control): void {
  if (leaver !== session.localPlayer) tellDeparture(session, winner);
}

function tellDeparture({ options, ...session }: RoomSession, winner: unknown): void {
  options.listener?.departure?.(winner === teamOf(session, session.localPlayer));
}

function teamOf({ room }: Pick<RoomSession, 'room'>, player: string | null): number | undefined {
  return room?.roster.find((seat) => seat.player === player)?.team;
}
