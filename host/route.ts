import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import type { Player } from './players';

/** What the server answers under one address. A service is a file that makes one, and a line in `routes.ts`. */
export interface Route {
  methods: readonly ('GET' | 'POST' | 'PUT')[];
  /** Bytes that a request may bring along. */
  limit: number;
  answer(call: Call): Answer | Promise<Answer>;
}

/** Takes over a request for a connection that stays open. */
export type SocketRoute = (request: IncomingMessage, socket: Duplex, head: Buffer) => void;

export interface Call {
  method: string;
  /** Of a route that ends with a slash, also what stands below it. */
  address: string;
  query: URLSearchParams;
  player: Player;
  body: Buffer;
}

export type Answer = { json: unknown } | { bytes: Buffer };

/** Answers a call with another status than 200. The text is for the player. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    text = '',
  ) {
    super(text);
  }
}

/** The body of a call as JSON; what is none is refused, and reported nowhere: it may hold a password. */
export function jsonOf({ body }: Call): unknown {
  try {
    return JSON.parse(body.toString());
  } catch {
    throw new Refusal(400);
  }
}

/** A route whose address ends with a slash answers for all below it that has no route of its own. */
export function findRoute<Found>(routes: ReadonlyMap<string, Found>, address: string): Found | undefined {
  const own = routes.get(address);
  if (own) return own;
  const above = address.slice(0, -1).lastIndexOf('/') + 1;
  return above > 0 ? findRoute(routes, address.slice(0, above)) : undefined;
}
