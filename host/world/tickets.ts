import { randomBytes } from 'node:crypto';

/** What lets a page into a battle. The token passes through memory only, and never stands in an address. */
export interface AccessTicket {
  room: string;
  endpoint: string;
  /** Of the socket, on the page's own site. */
  roomPath: string;
  token: string;
  spectator: boolean;
}

export interface Admission {
  room: string;
  player: string;
  spectator: boolean;
}

export interface TicketOffice {
  issue(admission: Admission): AccessTicket;
  /** Each ticket lets in once. */
  redeem(token: string): Admission | null;
}

export const SOCKETS = '/world/';
/** Pages read the port and insist on it, although they come to where they got their ticket. */
const ENDPOINT = 'ws://127.0.0.1:18770';
/** ms in which a page has to come. */
const VALID = 30_000;

export function openTicketOffice(): TicketOffice {
  const issued = new Map<string, Admission & { until: number }>();
  return {
    issue({ room, player, spectator }) {
      const now = performance.now();
      for (const [token, { until }] of issued) if (until < now) issued.delete(token);
      // Hex digits: the token becomes part of a subprotocol's name.
      const token = randomBytes(24).toString('hex');
      issued.set(token, { room, player, spectator, until: now + VALID });
      return { room, endpoint: ENDPOINT, roomPath: SOCKETS + room, token, spectator };
    },
    redeem(token) {
      const admission = issued.get(token);
      issued.delete(token);
      return admission && admission.until >= performance.now() ? admission : null;
    },
  };
}
