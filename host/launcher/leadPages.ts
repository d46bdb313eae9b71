import { hostFolder } from './packageBuild';

const HOST_FOLDER = /^\/[0-9a-f]{48}(?=\/)/;
const GAME = /^\/offline\/game\/((?:index|orvane-rivo-legacy)\.html)?$/;
const LAUNCHER = '/platform/';
const TO_LAUNCHER = ['/', '/game', '/game/', '/api/platform/return'];

/**
 * Where somebody should go who opens a page: by the short addresses to the launcher or into the game, and there always
 * to the same address with the build that is served. Nothing when he is right. Under two addresses the game would keep
 * two accounts, and the older one could replace the newer one.
 */
export function leadPage(url: string, host: string, build: string, userAgent = ''): string | undefined {
  const [pathname = '/', search] = url.split('?');
  const query = new URLSearchParams(search);
  // The page itself takes only tablets for something to touch. Whoever asks a phone for desktop pages gets one.
  if (/\bMobile\b/.test(userAgent) && !query.has('channel')) query.set('channel', 'mobile');
  if (pathname === '/play' || (/^\/game\/?$/.test(pathname) && query.has('mode'))) {
    return gameAddress('/offline/game/', query, host, build);
  }
  if (TO_LAUNCHER.includes(pathname)) return LAUNCHER;
  const page = pathname.replace(HOST_FOLDER, '');
  if (!GAME.test(page)) return undefined;
  const address = gameAddress(page, query, host, build);
  return address === `${pathname}?${query}` ? undefined : address;
}

/** The same address without the folder of the host. */
export function packageAddress(url: string): string {
  return url.replace(HOST_FOLDER, '');
}

function gameAddress(page: string, query: URLSearchParams, host: string, build: string): string {
  const wanted = new URLSearchParams(query);
  if (!wanted.has('platformMode')) wanted.set('platformMode', 'online');
  if (wanted.get('channel') === 'mobile') wanted.set('android', '1');
  wanted.set('gameVersion', build);
  // Other names of this machine are other players, with a page that keeps everything in their browser.
  const folder = host.replace(/:\d+$/, '') === '127.0.0.1' ? hostFolder(build) : '';
  return `${folder}${page}?${wanted}`;
}
