import { type Answer, type Call, jsonOf, Refusal, type Route } from './route';

const LONGEST_CHUNK = 64 * 1024 * 1024;

interface Recording {
  meta?: Meta;
  /** Stored bytes by index, after the byte that tells whether they are compressed. */
  chunks: Map<number, Buffer>;
}

type Meta = { id: string } & Record<string, unknown>;

interface Wish {
  action: string;
  meta: Meta;
  ids: string[];
}

/** Keeps a page's battle recordings for as long as the server runs. */
export function createReplayRoute(): Route {
  const recordings = new Map<string, Recording>();
  const recording = (id: string): Recording => {
    const found = recordings.get(id) ?? { chunks: new Map() };
    recordings.set(id, found);
    return found;
  };

  const answer = (call: Call): Answer => {
    const { query, body } = call;
    const id = query.get('id') ?? '';
    const index = Number(query.get('index'));
    switch (query.get('action')) {
      case 'write':
        recording(id).chunks.set(index, Buffer.concat([Buffer.from([Number(query.get('gzip'))]), body]));
        return { json: null };
      case 'read': {
        const stored = recordings.get(id)?.chunks.get(index);
        if (!stored) throw new Refusal(404);
        return { bytes: stored };
      }
      default:
        return { json: carryOut(jsonOf(call) as Wish) };
    }
  };

  const carryOut = (request: Wish): unknown => {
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
        throw new Refusal(400);
    }
  };

  return { methods: ['POST'], limit: LONGEST_CHUNK, answer };
}
