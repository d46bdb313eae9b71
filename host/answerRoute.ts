import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Player } from './players';
import { Refusal, type Route } from './route';

/** Bytes of a body that always finds room. */
const SHORT = 64 * 1024;
/** Bytes up to which longer ones may come in beside each other. */
const MOST_ARRIVING = 64 * 1024 * 1024;
/** Bytes of all bodies that are still on their way. */
let arriving = 0;

/** Lets a service answer. Its own faults are reported here, without what the request held. */
export async function answerRoute(
  route: Route,
  player: Player,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  try {
    const { method = '', url = '' } = request;
    if (!(route.methods as readonly string[]).includes(method)) throw new Refusal(405);
    const { pathname: address, searchParams: query } = new URL(url, 'http://localhost');
    const body = await bodyOf(request, route.limit);
    const answer = await route.answer({ method, address, query, player, body });
    if ('bytes' in answer) response.writeHead(200).end(answer.bytes);
    else sendJson(response, 200, answer.json);
  } catch (error) {
    if (error instanceof Refusal) sendJson(response, error.status, { error: error.message });
    else {
      // A page may leave in the middle of its request.
      if (request.complete) console.error(error);
      sendJson(response, 500, {});
    }
  }
}

function sendJson(response: ServerResponse, status: number, value: unknown): void {
  const headers = { 'Content-Type': 'application/json', 'Cache-Control': 'no-store' };
  // Before the head: what can't be written is still answered with another one.
  const text = JSON.stringify(value);
  response.writeHead(status, headers).end(text);
}

async function bodyOf(request: IncomingMessage, limit: number): Promise<Buffer> {
  // Said beforehand, it is refused before it comes.
  if (Number(request.headers['content-length']) > limit) throw new Refusal(413);
  const pieces: Buffer[] = [];
  let length = 0;
  try {
    for await (const piece of request) {
      length += piece.length;
      arriving += piece.length;
      if (length > limit) throw new Refusal(413);
      if (length > SHORT && arriving > MOST_ARRIVING) throw new Refusal(503);
      pieces.push(piece);
    }
    return Buffer.concat(pieces);
  } finally {
    arriving -= length;
  }
}
