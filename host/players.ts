import { createHash, randomBytes } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { KeptTables } from './keptTables';

/** Whoever plays in one browser under one name of this machine. All services know him by his id. */
export interface Player {
  /** Others may see it. */
  id: string;
  /** The platform account that his session belongs to. */
  account: string | null;
  /** All that have logged in from his browser, the latest first: it is trusted with them. */
  accounts: string[];
}

const COOKIE = 'orv-player';
/** Browsers keep none longer. */
const LIFETIME = 400 * 24 * 3600;

/**
 * Knows the player by his cookie, and gives a newcomer one. A browser hides its cookies when the page is opened by a
 * link on another site: then he only looks like a newcomer, and must keep the one he has.
 */
export function playerOf(tables: KeptTables, request: IncomingMessage, response: ServerResponse): Player {
  const secret = secretOf(request) ?? randomBytes(32).toString('hex');
  if (request.headers['sec-fetch-site'] !== 'cross-site') {
    const cookie = `${COOKIE}=${secret}; Path=/; Max-Age=${LIFETIME}; HttpOnly; SameSite=Strict`;
    response.setHeader('Set-Cookie', cookie);
  }
  const id = publicId(secret);
  return tables.table<Player>('players').get(id) ?? { id, account: null, accounts: [] };
}

/** The id of somebody who has been here before: a socket can't bring a cookie to a newcomer. */
export function knownPlayer(request: IncomingMessage): string | null {
  const secret = secretOf(request);
  return secret ? publicId(secret) : null;
}

function secretOf({ headers }: IncomingMessage): string | undefined {
  return new RegExp(`(?:^|; )${COOKIE}=([0-9a-f]{64})(?:;|$)`).exec(headers.cookie ?? '')?.[1];
}

/** In the form of the ids of accounts and rooms. */
function publicId(secret: string): string {
  const hash = createHash('sha256').update(secret).digest('hex');
  return hash.slice(0, 32).replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}
