import { createReadStream, type Stats, statSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { basename, extname, join, resolve, sep } from 'node:path';
import { pipeline } from 'node:stream';

const CONTENT_TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.webp': 'image/webp',
};

/** Answers with a file of the package; a folder's address answers its `index.html`. */
export function sendPackageFile(root: string, request: IncomingMessage, response: ServerResponse): void {
  const [address = '/', query] = (request.url ?? '/').split('?');
  const path = fileOf(root, address);
  if (request.method !== 'GET' && request.method !== 'HEAD') refuse(response, 405);
  else if (!path) refuse(response, 400);
  else if (!find(path)?.isDirectory()) sendFile(request, response, path);
  else if (address.endsWith('/')) sendFile(request, response, join(path, 'index.html'));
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

function sendFile(request: IncomingMessage, response: ServerResponse, path: string): void {
  const file = find(path);
  if (!file?.isFile()) {
    refuse(response, 404);
    return;
  }
  const part = partOf(file.size, request.headers.range);
  const { start, end } = part ?? { start: 0, end: file.size - 1 };
  response.writeHead(part ? 206 : 200, {
    'Content-Type': CONTENT_TYPES[extname(path)] ?? 'application/octet-stream',
    'Content-Length': end + 1 - start,
    'Accept-Ranges': 'bytes',
    ...(part && { 'Content-Range': `bytes ${start}-${end}/${file.size}` }),
    // A rebuilt game must show at the next reload.
    'Cache-Control': 'no-cache',
  });
  if (request.method === 'HEAD' || file.size === 0) response.end();
  // Whoever leaves before the end must not leave the file open.
  else pipeline(createReadStream(path, { start, end }), response, () => {});
}

/** Some browsers play no video that they can't fetch in parts. Nothing when the whole file is wanted. */
function partOf(size: number, range = ''): { start: number; end: number } | undefined {
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range) ?? [];
  const start = Number(from);
  const end = Math.min(to ? Number(to) : size, size - 1);
  return from && start <= end ? { start, end } : undefined;
}

function refuse(response: ServerResponse, status: number): void {
  response.writeHead(status, { 'Content-Type': 'text/plain' }).end(`${status}`);
}
