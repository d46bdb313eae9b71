import { readFileSync } from 'node:fs';
import type { ServerResponse } from 'node:http';
import { join } from 'node:path';
import directPlay from './page/directPlay.js?raw';

const PAGE = 'offline/game/index.html';
const ADDRESSES = ['/offline/game/', `/${PAGE}`];
const END = '</body>';

/**
 * Answers with the battle page and what an app would bring into it: an eye on the network, and battles between devices.
 * The package itself stays as it is. False: something else is asked for, or there is no such page.
 */
export function sendBattlePage(root: string, address: string, response: ServerResponse): boolean {
  if (!ADDRESSES.includes(address)) return false;
  try {
    const [before, ...after] = readFileSync(join(root, PAGE), 'utf8').split(END);
    const network = '<script src="/platform/launch-network.js"></script>';
    const direct = `<script type="module">\n${directPlay}</script>`;
    const page = [`${before}${network}\n    ${direct}\n  `, ...after].join(END);
    const headers = { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-cache' };
    response.writeHead(200, headers).end(page);
    return true;
  } catch {
    return false;
  }
}
