/*
 * Runs a bundled script in a blank Chromium page and prints the frame times it returns for three
 * sizes of war, each with the camera standing and moving. All wars use the same page, one after
 * another.
 */
import { chromium } from 'playwright-core';
import { findChromium } from '../tools/chromium.mjs';
import { bundledScript } from './drawing/bundledScript';
import type { SceneFrames } from './drawing/sceneFrames';
import { summarise } from './measure';

/** Regiments on either side: some 300, 680 and 2,000 actors. */
const WARS = [2, 5, 16];
const FRAMES = 300;

/** What the page computes for a frame of the 3D view, without the drawing itself. */
export async function bench(): Promise<void> {
  // Lets Chromium fall back to WebGL in software where there is no graphics card.
  const args = ['--enable-unsafe-swiftshader'];
  const browser = await chromium.launch({ executablePath: findChromium(), args });
  try {
    const page = await browser.newPage({ viewport: { width: 1600, height: 900 } });
    await page.addScriptTag({ content: await bundledScript('bench/drawing/sceneFrames.ts') });
    for (const regiments of WARS) {
      // The function runs in the page and can't see variables of this module, so both numbers go
      // along as its argument.
      const frames: SceneFrames = await page.evaluate(
        ([wanted, count]) => globalThis.measureScene(wanted, count),
        [regiments, FRAMES],
      );
      const drawn = `${frames.draws} draws, ${frames.triangles} triangles`;
      summarise(`${frames.living} living, the camera stands`, frames.still, drawn);
      summarise(`${frames.living} living, the camera moves`, frames.moving);
    }
  } finally {
    await browser.close();
  }
}
