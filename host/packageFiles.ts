import { createReadStream, type Stats, statSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { basename, extname, join, resolve, sep } from 'node:path';

const CONTENT_TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.webp': 'image/webp',
};

/** Answers with a file of the package; a folder's address answers its `index.html`. */
export function sendPackageFile(root: string, request: IncomingMessage, response: ServerResponse): void {
  const [address = '/', query] = (request.url ?? '/').split('?');
  const path = fileOf(root, address);
  if (request.method !== 'GET' && request.method !== 'HEAD') refuse(response, 405);
  else if (!path) refuse(response, 400);
  else if (!find(path)?.isDirectory()) sendFile(response, path, request.method === 'HEAD');
  else if (address.endsWith('/')) sendFile(response, join(path, 'index.html'), request.method === 'HEAD');
  else redirectInto(response, address, query);
}

/** Nothing when the address can't be read or leaves the package. */
function fileOf(root: string, address: string): string | undefined {
  try {
    const path = resolve(root, `.${decodeURIComponent(address)}`);
    const isInside = path === root || path.startsWith(root + sep);
    return isInside && !path.includes('\0') ? path : undefined;
  } catch {
    return undefined;
  }
}

function find(path: string): Stats | undefined {
  try {
    return statSync(path);
  } catch {
    return undefined;
  }
}

/** Relative addresses on a page count from its folder, so the folder's address must end with a slash. */
function redirectInto(response: ServerResponse, address: string, query: string | undefined): void {
  response.writeHead(302, { Location: `${basename(address)}/${query ? `?${query}` : ''}` }).end();
}

function sendFile(response: ServerResponse, path: string, headOnly: boolean): void {
  const file = find(path);
  if (!file?.isFile()) {
    refuse(response, 404);
    return;
  }
  response.writeHead(200, {
    'Content-Type': CONTENT_TYPES[extname(path)] ?? 'application/octet-stream',
    'Content-Length': file.size,
    // A rebuilt game must show at the next reload.
    'Cache-Control': 'no-cache',
  });
  if (headOnly) response.end();
  else
    createReadStream(path)
      .on('error', () => response.destroy())
      .pipe(response);
}

function refuse(response: ServerResponse, status: number): void {
  response.writeHead(status, { 'Content-Type': 'text/plain' }).end(`${status}`);
}
