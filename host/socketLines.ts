import { type ServerOptions, type WebSocket, WebSocketServer } from 'ws';
import { Refusal } from './route';

/** Bytes that wait for a slow page. */
const BEHIND = 256 * 1024;
/** No page is that slow: it doesn't read at all. */
const MOST_WAITING = 8 * 1024 * 1024;
/** ms between two messages of a page that is behind. None says more by itself. */
const PAUSE = 50;
const FAILED = 1011;

/** Takes one message of a line at a time: whoever says much holds up nobody else. */
export function createSocketServer(options: ServerOptions): WebSocketServer {
  return new WebSocketServer({ ...options, noServer: true, allowSynchronousEvents: false });
}

/** What a page says can end its own line, and nothing else. */
export function hear(socket: WebSocket, take: (text: string) => void): void {
  socket.on('error', () => socket.terminate());
  socket.on('message', (data, isBinary) => {
    if (!isBinary) guard(socket, () => take(data.toString()));
    // Whoever doesn't read the answers gets no more of them by asking on.
    if (!isBehind(socket) || socket.isPaused) return;
    socket.pause();
    setTimeout(() => socket.resume(), PAUSE);
  });
}

export function isBehind(socket: WebSocket): boolean {
  return socket.bufferedAmount > BEHIND;
}

/** Closes the line when what is done for it fails. */
export function guard(socket: WebSocket, deed: () => void): void {
  try {
    deed();
  } catch (error) {
    if (!(error instanceof Refusal)) console.error(error);
    socket.close(FAILED);
  }
}

export function tell(socket: WebSocket, message: string | Uint8Array): void {
  if (socket.readyState !== socket.OPEN) return;
  if (socket.bufferedAmount > MOST_WAITING) socket.terminate();
  else socket.send(message);
}
