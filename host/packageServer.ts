import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join, resolve } from 'node:path';
import type { Duplex } from 'node:stream';
import { answerRoute } from './answerRoute';
import { sendBattlePage } from './battlePage';
import { type KeptTables, openTables } from './keptTables';
import { leadPage, packageAddress } from './launcher/leadPages';
import { readBuild } from './launcher/packageBuild';
import { type Lobby, openLobby } from './lobby/lobby';
import { isOwnRequest } from './ownRequests';
import { sendPackageFile } from './packageFiles';
import { playerOf } from './players';
import { findRoute } from './route';
import { createRoutes, createSocketRoutes } from './routes';
import { createWorldServer } from './world/worldServer';

/**
 * Serves the files of a built package and the services around the game. What players would miss after a restart is
 * kept in `keptFolder`, in one file for each port: two servers then never write the same one.
 */
export function createPackageServer(
  packageFolder: string,
  keptFolder?: string,
  world = createWorldServer(),
): Server {
  const root = resolve(packageFolder);
  const lobby = openLobby(world);
  const server = createServer();
  server.once('listening', () => {
    const { port } = server.address() as AddressInfo;
    try {
      const answer = openServices(root, openTables(keptFolder && join(keptFolder, `${port}.json`)), lobby);
      server.on('request', (request, response) => {
        // Pages wait for an answer before they ask on. One behind another would hold its file open for good.
        if (!response.socket) request.socket.destroy();
        else answer(request, response).catch((error) => giveUp(error, response));
      });
    } catch (error) {
      // Whoever waits for the server hears why it can't serve.
      server.close();
      server.emit('error', error);
    }
  });
  const connect = openSockets(lobby);
  server.on('upgrade', (request, socket, head) => {
    // The server itself no longer looks after this connection.
    socket.on('error', () => socket.destroy());
    try {
      connect(request, socket, head);
    } catch (error) {
      giveUp(error, socket);
    }
  });
  server.once('close', () => {
    lobby.voice.close();
    world.dispose();
  });
  return server;
}

/** Whatever a request brings, it ends that request at most. */
function giveUp(error: unknown, answer: ServerResponse | Duplex): void {
  console.error(error);
  answer.destroy();
}

function openServices(root: string, tables: KeptTables, lobby: Lobby) {
  const build = readBuild(root);
  const routes = createRoutes(tables, lobby, build);
  return async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    const asked = request.url ?? '/';
    request.url = packageAddress(asked);
    if (!isOwnRequest(request)) {
      response.writeHead(403).end();
      return;
    }
    const { host = '', 'user-agent': userAgent } = request.headers;
    const elsewhere = leadPage(asked, host, build, userAgent);
    if (elsewhere) {
      response.writeHead(302, { Location: elsewhere, 'Cache-Control': 'no-store' }).end();
      return;
    }
    const [address = '/'] = request.url.split('?');
    const route = findRoute(routes, address);
    if (route) {
      await answerRoute(route, playerOf(tables, request, response), request, response);
      return;
    }
    // A page brings the cookie along, so that all its requests come from the same player.
    if (/(\/|\.html)$/.test(address)) playerOf(tables, request, response);
    const isSent = request.method === 'GET' && sendBattlePage(root, address, response);
    if (!isSent) sendPackageFile(root, request, response);
  };
}

function openSockets(lobby: Lobby) {
  const routes = createSocketRoutes(lobby);
  return (request: IncomingMessage, socket: Duplex, head: Buffer): void => {
    const [address = '/'] = (request.url ?? '/').split('?');
    const route = isOwnRequest(request) ? findRoute(routes, address) : undefined;
    if (route) route(request, socket, head);
    else socket.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\nContent-Length: 0\r\n\r\n');
  };
}
