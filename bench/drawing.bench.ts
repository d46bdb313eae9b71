import { resolve } from 'node:path';
import { chromium } from 'playwright-core';
import { build } from 'vite';
import { findChromium } from '../tools/chromium.mjs';
import type { Redraws } from './drawing/crowdedMap';
import { summarise } from './measure';

export const long = true;

/** One full redraw of the flat map, in a real browser. Without a graphics card its painting is done in software. */
export async function bench(): Promise<void> {
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const page = await browser.newPage();
    await page.addScriptTag({ content: await bundledMap() });
    const redraws: Redraws = await page.evaluate(() => globalThis.measureRedraws(200));
    summarise(`the map with ${redraws.units} units`, redraws.forces);
    summarise('the same with the browser’s painting', redraws.painted);
    summarise('the fog', redraws.fog);
    summarise('a frame in which nothing has changed', redraws.unchanged);
  } finally {
    await browser.close();
  }
}

async function bundledMap(): Promise<string> {
  const input = resolve('bench/drawing/crowdedMap.ts');
  const result = await build({
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    build: { write: false, rolldownOptions: { input, output: { format: 'iife' } } },
  });
  const [bundle] = Array.isArray(result) ? result : [result];
  if (!('output' in bundle)) throw new Error('The map was not bundled');
  return bundle.output[0].code;
}
