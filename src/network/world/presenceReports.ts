import type { AccessTicket } from '../../page/handles/sessionHandles';

interface Presence {
  away?: boolean;
  /** The page goes for good, and isn't only hidden. */
  closed?: boolean;
  /** A drill has just begun. */
  active?: boolean;
  /** The drill that it is about. */
  drill?: AccessTicket | null;
}

/** Grows with every report: of two that overtake each other the service believes the later one. */
let epoch = 0;

/** Tells the lobby service whether the player is here. */
export function reportPresence({
  away = false,
  closed = false,
  active = false,
  drill = null,
}: Presence = {}): void {
  epoch = Math.max(Date.now(), epoch + 1);
  const ofRoom = drill?.local && !drill.detached ? drill : null;
  const report = { away, closed, active, epoch, room: ofRoom?.room ?? null, seed: ofRoom?.seed ?? null };
  // Kept alive, since it also goes out when the page closes. Nobody waits for the answer.
  fetch('/api/lobby/presence', {
    method: 'POST',
    credentials: 'same-origin',
    keepalive: true,
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(report),
  }).catch(() => {});
}
