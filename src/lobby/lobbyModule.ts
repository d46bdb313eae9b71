/*
 * Gathers functions from four modules into two objects for use elsewhere; `satisfies` checks them
 * against the handle types while each member keeps its own exact type.
 */
import { requestJSON } from '../network/world/serviceRequests';
import type { LobbyModule, SpaceModule } from '../page/handles/lobbyHandles';
import { mirrorButton } from './frame/mirrorButton';
import { mountLobby } from './mountLobby';
import { openSpace } from './space/openSpace';

/** The lobby as hosts and direct play know it. */
export const OrvLegacyLobby = { mountLobby, mirrorButton, requestJSON } satisfies LobbyModule & {
  requestJSON: unknown;
};

export const OrvLegacySpace = { openSpace } satisfies SpaceModule;
