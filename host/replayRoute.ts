import type { IncomingMessage, ServerResponse } from 'node:http';

export const REPLAY_ADDRESS = '/api/terminal/replay';

interface Recording {
  meta?: Meta;
  /** Stored bytes by index, after the byte that tells whether they are compressed. */
  chunks: Map<number, Buffer>;
}

type Meta = { id: string } & Record<string, unknown>;

type Answer = { status: number; body: Buffer } | { value: unknown };

/** Keeps a page's battle recordings for as long as the server runs. */
export function createReplayRoute(): (request: IncomingMessage, response: ServerResponse) => Promise<void> {
  const recordings = new Map<string, Recording>();
  const recording = (id: string): Recording => {
    const found = recordings.get(id) ?? { chunks: new Map() };
    recordings.set(id, found);
    return found;
  };

  const answer = (query: URLSearchParams, body: Buffer): Answer => {
    const id = query.get('id') ?? '';
    const index = Number(query.get('index'));
    switch (query.get('action')) {
      case 'write':
        recording(id).chunks.set(index, Buffer.concat([Buffer.from([Number(query.get('gzip'))]), body]));
        return { value: null };
      case 'read': {
        const stored = recordings.get(id)?.chunks.get(index);
        return stored ? { status: 200, body: stored } : { status: 404, body: Buffer.alloc(0) };
      }
      default:
        return { value: carryOut(JSON.parse(body.toString())) };
    }
  };

  const carryOut = (request: { action: string; meta: Meta; ids: string[] }): unknown => {
    switch (request.action) {
      case 'meta':
        recording(request.meta.id).meta = request.meta;
        return null;
      case 'list':
        return [...recordings.values()].flatMap(({ meta }) => meta ?? []);
      case 'prune':
        for (const id of request.ids) recordings.delete(id);
        return null;
      default:
        throw new Error(`Nobody knows the request ${request.action}`);
    }
  };

  return async (request, response) => {
    // Pages of other sites can't send this header.
    if (request.method !== 'POST' || request.headers['x-orv-replay'] !== '1') {
      response.writeHead(403).end();
      return;
    }
    try {
      const query = new URL(request.url ?? '', 'http://localhost').searchParams;
      const answered = answer(query, await bodyOf(request));
      if ('value' in answered) {
        response.writeHead(200, { 'Content-Type': 'application/json' }).end(JSON.stringify(answered.value));
      } else response.writeHead(answered.status).end(answered.body);
    } catch {
      response.writeHead(400).end();
    }
  };
}

async function bodyOf(request: IncomingMessage): Promise<Buffer> {
  const pieces: Buffer[] = [];
  for await (const piece of request) pieces.push(piece);
  return Buffer.concat(pieces);
}
