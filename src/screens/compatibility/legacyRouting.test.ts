/*
 * Checks `legacyAddress` with a table of paths, queries and browser names, where null means that
 * the page stays.
 */
import { expect, test } from 'vitest';
import { legacyAddress } from './legacyRouting';

const LEGACY = './orvane-rivo-legacy.html';
const NEW =
  'Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/150.0.0.0 Safari/537.36';

// The first version in the browser's name decides: `Chromium/30.0 Chrome/150.0` counts as 30,
// which is below 85. Safari's name yields no version, and the comparison with NaN is false, so it
// stays on the page.
test.each([
  ['/game/index.html', '?compat=legacy', NEW, `${LEGACY}?compat=legacy`],
  ['/game/', '?a=1&compat=legacy&b=2', NEW, `${LEGACY}?a=1&compat=legacy&b=2`],
  ['/game/', '?compat=legacy2', NEW, null],
  ['/game/', '?xcompat=legacy', NEW, null],
  ['/game/', '?compat=LEGACY', NEW, null],
  ['/game/', '', 'Chrome/84.0.4147.105', LEGACY],
  ['/game/', '?android=1', 'Chromium/30.0 Chrome/150.0', `${LEGACY}?android=1`],
  ['/game/', '', 'Chrome/85.0.4183.83', null],
  ['/game/', '', 'Mozilla/5.0 (Macintosh) AppleWebKit/605.1.15 Version/14.0 Safari/605.1.15', null],
  ['/game/orvane-rivo-legacy.html', '?compat=legacy', 'Chrome/30.0', null],
  ['/game/orvane-rivo-legacy', '', 'Chrome/30.0', null],
  ['/of-legacy/index.html', '', 'Chrome/30.0', LEGACY],
])('%s%s in %s leads to %s', (pathname, search, userAgent, address) => {
  expect(legacyAddress({ pathname, search }, userAgent)).toBe(address);
});
