import { chromium } from 'playwright-core';
import { findChromium } from '../tools/chromium.mjs';
import { bundledScript } from './drawing/bundledScript';
import type { Redraws } from './drawing/crowdedMap';
import { summarise } from './measure';

export const long = true;

/** One full redraw of the flat map, in a real browser. Without a graphics card its painting is done in software. */
export async function bench(): Promise<void> {
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const page = await browser.newPage();
    await page.addScriptTag({ content: await bundledScript('bench/drawing/crowdedMap.ts') });
    const redraws: Redraws = await page.evaluate(() => globalThis.measureRedraws(200));
    summarise(`the map with ${redraws.units} units`, redraws.forces);
    summarise('the same with the browser’s painting', redraws.painted);
    summarise('the fog', redraws.fog);
    summarise('a frame in which nothing has changed', redraws.unchanged);
  } finally {
    await browser.close();
  }
}
