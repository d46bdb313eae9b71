import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Player } from './players';
import { Refusal, type Route } from './route';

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
      console.error(error);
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
  // Said beforehand, it can be refused with an answer; a stream that grows too long is simply cut.
  if (Number(request.headers['content-length']) > limit) throw new Refusal(413);
  const pieces: Buffer[] = [];
  let length = 0;
  for await (const piece of request) {
    length += piece.length;
    if (length > limit) throw new Refusal(413);
    pieces.push(piece);
  }
  return Buffer.concat(pieces);
}
