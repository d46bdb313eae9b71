import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { findChromium } from '../../tools/chromium.mjs';

/** The built package that the browser tests open. */
export const PACKAGE = resolve('dist');
export const BATTLE_PAGE = 'offline/game/index.html';

/**
 * Without a graphics card the 3D view is drawn in software, which holds up everything else: only tests that are about
 * it ask for it. For all others the page keeps to the flat map.
 */
export async function launchChromium({ threeD = false, flags = [] as string[] } = {}): Promise<Browser> {
  if (!existsSync(PACKAGE)) throw new Error('There is no package to open: run `npm run build` first');
  const args = [threeD ? '--enable-unsafe-swiftshader' : '--disable-3d-apis', ...flags];
  return chromium.launch({ executablePath: findChromium(), args });
}

export interface OpenedPage {
  page: Page;
  /** What a player would find in the console as an error, and every request that failed. */
  troubles: string[];
}

/**
 * Opens a page in a browser profile of its own, with empty storage. `host` runs in it before its own scripts: there an
 * app or a shell puts what it brings along. `device`: what differs from a desktop.
 */
export async function openPage(
  browser: Browser,
  address: string,
  host = () => {},
  device: BrowserContextOptions = {},
): Promise<OpenedPage> {
  const desktop = { viewport: { width: 1280, height: 800 }, locale: 'zh-CN' };
  const context = await browser.newContext({ ...desktop, ...device });
  const page = await context.newPage();
  const troubles: string[] = [];
  page.on('console', (message) => {
    if (message.type() === 'error') troubles.push(`${message.text()} ${message.location().url}`);
  });
  page.on('pageerror', (error) => troubles.push(error.stack ?? error.message));
  page.on('requestfailed', (request) => {
    const reason = request.failure()?.errorText;
    // A page that leads to another one stops loading, and nobody misses the rest.
    if (reason !== 'net::ERR_ABORTED') troubles.push(`${request.url()}: ${reason}`);
  });
  await page.addInitScript(host);
  await page.goto(address);
  return { page, troubles };
}
