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

/** Far more than pages need. What is nested some thousand times can be read, but not written again. */
const DEEPEST = 50;

export function jsonOf({ body }: Call): unknown {
  return readJson(body.toString());
}

/** All JSON comes in here. Any other text is refused, and reported nowhere: it may hold a password. */
export function readJson(text: string): unknown {
  let value: unknown;
  try {
    value = JSON.parse(text);
  } catch {
    throw new Refusal(400);
  }
  if (isDeeper(value, DEEPEST)) throw new Refusal(400);
  return value;
}

function isDeeper(value: unknown, levels: number): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return levels === 0 || Object.values(value).some((inner) => isDeeper(inner, levels - 1));
}

/** A route whose address ends with a slash answers for all below it that has no route of its own. */
export function findRoute<Found>(routes: ReadonlyMap<string, Found>, address: string): Found | undefined {
  const above = [...routes.keys()].filter((route) => route.endsWith('/') && address.startsWith(route));
  const [nearest = ''] = above.sort((a, b) => b.length - a.length);
  return routes.get(address) ?? routes.get(nearest);
}
