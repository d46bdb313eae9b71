import type { IncomingMessage } from 'node:http';

const NAMES_OF_THIS_MACHINE = /^(127\.0\.0\.1|([a-z0-9-]+\.)*localhost)(:\d+)?$/i;

/**
 * Whether the game itself asks. Any web page can reach the ports of this machine: by its own name when that leads
 * here, or with a form or a picture. None of these can name this machine as host and also send JSON or our headers.
 */
export function isOwnRequest({ method, headers, url = '' }: IncomingMessage): boolean {
  const { host = '', origin, 'sec-fetch-site': site, 'sec-fetch-mode': mode } = headers;
  if (!NAMES_OF_THIS_MACHINE.test(host)) return false;
  // Another server on this machine counts as the same site, and browsers send it our cookie. It may link to pages.
  const isForeign = site === 'cross-site' || site === 'same-site';
  if (isForeign && (mode !== 'navigate' || url.startsWith('/api/'))) return false;
  if (origin !== undefined && origin !== `http://${host}`) return false;
  if (method === 'GET' || method === 'HEAD') return true;
  const isJson = /^application\/json(;|$)/.test(headers['content-type'] ?? '');
  return isJson || Object.keys(headers).some((name) => name.startsWith('x-orv-'));
}
