import { reasonOf } from '../../rules/reasonOf';
import { loadLobby } from './lobbyLoading';
import { rememberedWorld, rememberWorld } from './rememberedWorld';
import { statusOf } from './serviceRequests';
import { joinRoom } from './worldConnection';
import { report, type WorldSession } from './worldSession';

/** A room that is gone for good, or that the player no longer belongs to. */
const GONE: readonly unknown[] = [403, 404, 410];

/** Back into the battle on the world server that the player was in last. Null: there is none. */
export function rejoinWorld(session: WorldSession): Promise<void> | null {
  const room = rememberedWorld();
  return room && !globalThis.OrvDirectGame?.direct?.client?.active ? rejoin(session, room) : null;
}

async function rejoin(session: WorldSession, room: string): Promise<void> {
  try {
    await loadLobby(session);
    await joinRoom(session, room);
  } catch (error) {
    if (GONE.includes(statusOf(error))) rememberWorld(null);
    report(session, `上一局未能连接：${reasonOf(error)}`);
  }
}
