/*
 * Ties the addresses of the lobby to their handlers, which all work on the one lobby they are
 * given, so a change made through one service shows in the others. Plain requests and the voice
 * socket come as separate lists of pairs. The session and presence handlers are built here; both
 * pass through `hall.welcome` to get the player's resident, and the session then brings in account
 * data before it takes the view.
 */
import { fieldsOf } from '../../src/rules/outsideRecord';
import { profileOf } from '../account/accountRoute';
import type { KeptTables } from '../keptTables';
import { knownPlayer } from '../players';
import { jsonOf, type Route, type SocketRoute } from '../route';
import { createChatRoute } from './chatRoute';
import { type Lobby, viewOf } from './lobby';
import { createPairRoute } from './pairRoute';
import { createProfileRoute, takeProfile } from './profileRoute';
import { createHomeRoute, createRoomsRoute, createSocialRoute, ROOMS } from './roomsRoute';
import { createSpacesRoute, SPACES } from './spacesRoute';

const LOBBY = '/api/lobby/';

/** The services of the lobby by their addresses. */
export function lobbyRoutes(tables: KeptTables, lobby: Lobby): [string, Route][] {
  return [
    [`${LOBBY}session`, createSessionRoute(tables, lobby)],
    [`${LOBBY}presence`, createPresenceRoute(lobby)],
    [`${LOBBY}rooms`, createRoomsRoute(lobby)],
    [ROOMS, createRoomsRoute(lobby)],
    [`${LOBBY}home`, createHomeRoute(lobby)],
    [`${LOBBY}social`, createSocialRoute(lobby)],
    [`${LOBBY}profile`, createProfileRoute(lobby)],
    [`${LOBBY}chat`, createChatRoute(lobby)],
    [`${LOBBY}pair`, createPairRoute(lobby)],
    [SPACES, createSpacesRoute(tables, lobby)],
  ];
}

export function lobbySockets({ voice }: Lobby): [string, SocketRoute][] {
  return [
    [
      `${LOBBY}voice`,
      (request, stream, head) => {
        // The handler holds the bare stream, so a refusal is a whole HTTP response written by
        // hand.
        const player = knownPlayer(request);
        if (player) voice.connect(player, request, stream, head);
        else stream.end('HTTP/1.1 401 Unauthorized\r\nConnection: close\r\nContent-Length: 0\r\n\r\n');
      },
    ],
  ];
}

/** What a page asks first: whom the services take its player for. */
function createSessionRoute(tables: KeptTables, lobby: Lobby): Route {
  return {
    methods: ['POST'],
    limit: 1024,
    answer({ player }) {
      const resident = lobby.hall.welcome(player.id);
      const { rank, ...account } = profileOf(tables, player);
      // No `faction` key is passed, so `takeProfile` leaves the chosen faction alone.
      if (account.bound) takeProfile(resident, { name: account.name });
      resident.rank = rank;
      // Read after `takeProfile`, so a name from the account is already in it. The `profile` below
      // replaces the one in the view, and fields of the account win over equal ones of the
      // resident.
      const { name, faction } = resident;
      return { json: { ...viewOf(lobby, resident), profile: { name, faction, ...account } } };
    },
  };
}

/** Whether anybody looks at the page, and whether it is still there. */
function createPresenceRoute({ hall }: Lobby): Route {
  return {
    methods: ['POST'],
    limit: 1024,
    answer(call) {
      const { away, closed } = fieldsOf(jsonOf(call));
      // Both flags are written at each call: a field left out, or anything but a literal true,
      // resets its flag to false.
      Object.assign(hall.welcome(call.player.id), { away: away === true, closed: closed === true });
      return { json: {} };
    },
  };
}
