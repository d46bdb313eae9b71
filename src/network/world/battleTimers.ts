import { ring, silence, type WorldSession } from './worldSession';

/** ms. */
const CHAT = 1800;
const TRAFFIC = 1000;

/** What runs beside a battle on the world server. The lobby keeps still meanwhile. */
export function startBattleTimers(session: WorldSession): void {
  const { clock, chat, traffic, alarms, lobby, access } = session;
  if (!alarms.chat) ring(session, 'chat', clock.every(CHAT, chat.refresh));
  if (!alarms.traffic) {
    traffic.rest();
    ring(session, 'traffic', clock.every(TRAFFIC, traffic.update));
  }
  lobby?.suspend({ battle: true, shared: !access?.spectator });
}

/** `battle`: one still runs, or the page comes back to it. */
export function stopBattleTimers(session: WorldSession, battle = false): void {
  silence(session, 'chat', 'traffic');
  session.chat.follow(null);
  session.traffic.rest();
  session.lobby?.suspend({ battle });
}
