import { fieldsOf, listOf } from '../src/rules/outsideRecord';
import { type Answer, type Call, jsonOf, Refusal, type Route } from './route';

/** Bytes of a chunk: a few seconds of a battle. */
const LONGEST_CHUNK = 16 * 1024 * 1024;
/** Bytes of everything else that is asked. */
const LONGEST_WISH = 1024 * 1024;
/** Bytes of all recordings together: they live in memory. */
const MOST_KEPT = 256 * 1024 * 1024;
/** Bytes of all their records together: each list holds them. */
const MOST_LISTED = 2 * 1024 * 1024;
/** Bytes that a piece takes besides its content. */
const PIECE = 1024;

/** Stored bytes by index, each after the byte that tells whether they are compressed; and the record of the match. */
type Recording = Map<number | 'meta', Buffer>;

/** Keeps a page's battle recordings for as long as the server runs. */
export function createReplayRoute(): Route {
  const recordings = new Map<string, Recording>();
  let kept = 0;

  const keep = (id: unknown, place: number | 'meta', piece: Buffer): null => {
    if (typeof id !== 'string' || !/^[\w-]{1,64}$/.test(id)) throw new Refusal(400);
    const recording: Recording = recordings.get(id) ?? new Map();
    const growth = sizeOf(piece) - sizeOf(recording.get(place));
    // The page tells its player that the storage is full.
    if (kept + growth > MOST_KEPT) throw new Refusal(507);
    kept += growth;
    recordings.set(id, recording.set(place, piece));
    return null;
  };
  const forget = (id: string) => {
    for (const piece of recordings.get(id)?.values() ?? []) kept -= sizeOf(piece);
    recordings.delete(id);
  };

  const keepRecord = (meta: unknown): null => {
    const text = Buffer.from(JSON.stringify(meta));
    const listed = [...recordings.values()].reduce(
      (sum, recording) => sum + sizeOf(recording.get('meta')),
      0,
    );
    if (listed + text.length > MOST_LISTED) throw new Refusal(507);
    return keep(fieldsOf(meta).id, 'meta', text);
  };

  const answer = (call: Call): Answer => {
    const { query, body } = call;
    const id = query.get('id') ?? '';
    const index = Number(query.get('index'));
    switch (query.get('action')) {
      case 'write':
        return { json: keep(id, index, Buffer.concat([Buffer.from([Number(query.get('gzip'))]), body])) };
      case 'read': {
        const stored = recordings.get(id)?.get(index);
        if (!stored) throw new Refusal(404);
        return { bytes: stored };
      }
      default:
        if (body.length > LONGEST_WISH) throw new Refusal(413);
        return { json: carryOut(fieldsOf(jsonOf(call))) };
    }
  };

  const carryOut = ({ action, meta, ids }: Readonly<Record<string, unknown>>): unknown => {
    switch (action) {
      case 'meta':
        return keepRecord(meta);
      case 'list':
        return [...recordings.values()].flatMap((recording) => {
          const stored = recording.get('meta');
          return stored ? JSON.parse(stored.toString()) : [];
        });
      case 'prune':
        listOf(ids).map(String).forEach(forget);
        return null;
      default:
        throw new Refusal(400);
    }
  };

  return { methods: ['POST'], limit: LONGEST_CHUNK, answer };
}

function sizeOf(piece?: Buffer): number {
  return piece ? piece.length + PIECE : 0;
}
