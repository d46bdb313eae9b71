import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import type { WebSocket } from 'ws';
import { COMPACT_PROTOCOL } from '../../src/network/wire/compactFrame';
import { createSocketServer, guard } from '../socketLines';

export interface BattleSockets {
  connect(request: IncomingMessage, socket: Duplex, head: Buffer): void;
  close(): void;
}

const PROTOCOL = 'orv.room.v1';
/** The token travels as a subprotocol's name: pages can set no headers here, and addresses are written down. */
const TOKEN = 'auth.';
/** Bytes of a message, inflated. */
const LONGEST = 32 * 1024;

/** `admit` answers where the holder of a token comes in. */
export function openBattleSockets(
  admit: (token: string) => ((socket: WebSocket) => void) | null,
): BattleSockets {
  const server = createSocketServer({
    maxPayload: LONGEST,
    handleProtocols: (offered) => (offered.has(COMPACT_PROTOCOL) ? COMPACT_PROTOCOL : PROTOCOL),
    // Frames are much alike: with one memory for the whole connection they take half the bytes.
    perMessageDeflate: { threshold: 200 },
  });
  return {
    connect(request, stream, head) {
      const enter = admit(tokenOf(request));
      if (!enter) {
        stream.end('HTTP/1.1 401 Unauthorized\r\nConnection: close\r\nContent-Length: 0\r\n\r\n');
        return;
      }
      server.handleUpgrade(request, stream, head, (socket) => guard(socket, () => enter(socket)));
    },
    close: () => void server.close(),
  };
}

function tokenOf({ headers }: IncomingMessage): string {
  const offered = (headers['sec-websocket-protocol'] ?? '').split(',').map((name) => name.trim());
  return offered.find((name) => name.startsWith(TOKEN))?.slice(TOKEN.length) ?? '';
}
