import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { BrowserContextOptions, Page } from 'playwright-core';
import type { Point } from '../../src/records/battleTypes';
import { BATTLE_PAGE, launchChromium, type OpenedPage, openPage, PACKAGE, testBrowser } from './chromium';

/** The battle page as a double click opens it. */
export const FILE_ADDRESS = pathToFileURL(join(PACKAGE, BATTLE_PAGE)).href;

/** One browser for all tests of a file. Answers what opens the battle page in it, each time with empty storage. */
export function battlePages({
  threeD = false,
  query = '',
  device = {} as BrowserContextOptions,
} = {}): () => Promise<OpenedPage> {
  const opened = testBrowser(() => launchChromium({ threeD }));
  return () => openPage(opened.browser, FILE_ADDRESS + query, undefined, device);
}

/** Starts a battle and gives all goals at once; the tests of the map do that with the mouse. */
export async function startBattle(page: Page, skippedSeconds = 0): Promise<void> {
  await page.evaluate((seconds) => {
    const model = window.OrvaneRiVoDesignModel;
    const { start } = model;
    model.start = (battle, count, faction) => {
      const started = start(battle, count, faction);
      setTimeout(() => {
        while (battle.phase === 'targeting') model.mapClick(battle, 1500, 1000, {});
        model.advance(battle, seconds);
      });
      return started;
    };
  }, skippedSeconds);
  await page.click('#launchStart');
  await page.waitForFunction(() => orvaneRiVoDesign?.getPhase() === 'running');
}

/** `x`, `y`: shares of the map's width and height. */
export async function tapMap(page: Page, x: number, y: number): Promise<void> {
  const map = await page.locator('#map').boundingBox();
  if (!map) throw new Error('There is no map to tap');
  await page.mouse.click(map.x + map.width * x, map.y + map.height * y);
}

export function phase(page: Page): Promise<string | undefined> {
  return page.evaluate(() => orvaneRiVoDesign?.getPhase());
}

export function openDialogs(page: Page): Promise<string[]> {
  return page.$$eval('dialog[open]', (dialogs) => dialogs.map(({ id }) => id));
}

/** While a point of the map is being chosen, the controls make room for it. */
export function showsControls(page: Page): Promise<boolean> {
  return page.isVisible('#viewControls');
}

/** Infinite where a place is missing. */
export function distance(a: Point | null | undefined, b: Point | null | undefined): number {
  return a && b ? Math.hypot(a.x - b.x, a.y - b.y) : Number.POSITIVE_INFINITY;
}
