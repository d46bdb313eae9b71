import { fieldsOf } from '../../rules/outsideRecord';
import type { Lobby } from '../lobby';
import { request } from '../service/lobbyRequest';
import { render } from '../service/render';

/** ms for which a measurement holds. */
const VALID = 10_000;

/** Measures the way to a room's battle, and lets the list say it. */
export async function measure(lobby: Lobby, room: string): Promise<void> {
  const { latencies, measuring, surroundings } = lobby;
  const { clock } = surroundings;
  const last = latencies.get(room);
  if ((last && clock.now() - last.at < VALID) || measuring.has(room) || lobby.disposed) return;
  measuring.add(room);
  const start = clock.now();
  try {
    const { kind } = fieldsOf(await request(lobby, `/rooms/${encodeURIComponent(room)}/ping`));
    // A renewed session answers in place of the room.
    if (lobby.disposed || typeof kind !== 'string') return;
    latencies.set(room, { ms: Math.round(clock.now() - start), kind, at: clock.now() });
    repaint(lobby);
  } catch {
    // What was measured before still says most.
  } finally {
    measuring.delete(room);
  }
}

/** Shows again what the service has said last, with what has changed on this page. */
export function repaint(lobby: Lobby): void {
  const shown = lobby.confirmedState ?? lobby.state;
  if (shown) render(lobby, shown, true);
}
