import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type Page,
} from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach } from 'vitest';
import { findChromium } from '../../tools/chromium.mjs';
import { LONGEST_WAIT } from '../longestWait.mjs';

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

/** Read its browser in the tests. */
export interface TestBrowser {
  readonly browser: Browser;
}

/**
 * One browser for all tests of a file. What one of them opens is closed after it: a battle that went on behind the next
 * ones would take their time. What stands before the first test stays for all.
 */
export function testBrowser(launch: () => Promise<Browser> = launchChromium): TestBrowser {
  const opened = {} as { browser: Browser };
  let shared: readonly BrowserContext[] = [];
  beforeAll(async () => {
    opened.browser = await launch();
  });
  beforeEach(() => {
    shared = opened.browser.contexts();
  });
  afterEach(async () => {
    const own = opened.browser.contexts().filter((context) => !shared.includes(context));
    await Promise.all(own.map((context) => context.close()));
  });
  afterAll(async () => {
    await opened.browser?.close();
  });
  return opened;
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
  context.setDefaultTimeout(LONGEST_WAIT);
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
