import { expect, test } from 'vitest';
import { leadPage, packageAddress } from './leadPages';
import { hostFolder } from './packageBuild';

const BUILD = 'v7-abc';
const FOLDER = hostFolder(BUILD);
/**
 * Missing parameters are appended in this order. One that is there already keeps its place and
 * only changes its value, as in the case with v6.
 */
const MODE = 'platformMode=online&gameVersion=v7-abc';

// The room written as a%20b would come out as a+b, but leadPage compares with the query written
// out in the same way, so this spelling alone causes no redirect.
test.each([
  ['/', '127.0.0.1:80', '/platform/'],
  ['/game/?channel=desktop', '127.0.0.1:80', '/platform/'],
  ['/api/platform/return', '127.0.0.1:80', '/platform/'],
  ['/game/?mode=online', '127.0.0.1:80', `${FOLDER}/offline/game/?mode=online&${MODE}`],
  ['/play?mode=online&world=1', '127.0.0.1', `${FOLDER}/offline/game/?mode=online&world=1&${MODE}`],
  ['/game/?mode=online', 'second.localhost:80', `/offline/game/?mode=online&${MODE}`],
  ['/offline/game/', '127.0.0.1:80', `${FOLDER}/offline/game/?${MODE}`],
  [
    `/${'0'.repeat(48)}/offline/game/?gameVersion=v6`,
    '127.0.0.1',
    `${FOLDER}/offline/game/?gameVersion=v7-abc&platformMode=online`,
  ],
  [`${FOLDER}/offline/game/?room=a%20b&${MODE}`, '127.0.0.1', undefined],
  [`/offline/game/?${MODE}`, 'second.localhost', undefined],
  ['/offline/game/page.js', '127.0.0.1', undefined],
  ['//', '127.0.0.1', undefined],
])('%s on %s leads to %s', (url, host, expected) => {
  const target = leadPage(url, host, BUILD);
  expect(target).toBe(expected);
  // Nobody is sent round in circles.
  if (target) expect(leadPage(target, host, BUILD)).toBeUndefined();
});

/**
 * Of all this only the word Mobile counts, which the computer's text lacks.
 */
const PHONE = 'Linux; Android 14; Pixel 8) Chrome/140.0 Mobile Safari/537.36';
const COMPUTER = 'X11; Linux x86_64) Chrome/140.0 Safari/537.36';

test.each([
  [PHONE, '/game/?mode=online', '1'],
  [PHONE, '/game/?mode=online&channel=desktop', null],
  [COMPUTER, '/game/?mode=online', null],
])('a browser on %s is led from %s to controls for fingers: %s', (userAgent, url, expected) => {
  const target = leadPage(url, '127.0.0.1', BUILD, userAgent) ?? '';
  // The target is a bare path, which URL can't read without a base; the host in it plays no part.
  expect(new URL(target, 'http://game').searchParams.get('android')).toBe(expected);
  expect(leadPage(target, '127.0.0.1', BUILD, userAgent)).toBeUndefined();
});

test('the folder of the host leads to the files of the package', () => {
  expect(packageAddress(`${FOLDER}/offline/game/page.js?a`)).toBe('/offline/game/page.js?a');
  expect(packageAddress('/offline/game/page.js')).toBe('/offline/game/page.js');
});
