import type { WorldServer } from '../world/worldServer';
import { createHall, type Hall, type Resident } from './hall';
import { lobbyView } from './lobbyView';
import { createRelations, type Relations } from './relations';
import { openVoiceSockets, type VoiceSockets } from './voiceSockets';

/** What the services of the lobby work on. */
export interface Lobby {
  hall: Hall;
  relations: Relations;
  world: WorldServer;
  voice: VoiceSockets;
}

export function openLobby(world: WorldServer, now?: () => number): Lobby {
  const hall = createHall(world, now);
  return { hall, relations: createRelations(), world, voice: openVoiceSockets(hall) };
}

/** How the lobby looks to a player now. Whoever changes seats ends with it, so nobody hears those of a former side. */
export function viewOf({ hall, relations, voice }: Lobby, player: Resident): object {
  voice.refresh();
  return lobbyView(hall, relations, player);
}
