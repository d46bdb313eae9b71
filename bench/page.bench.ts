/*
 * Builds the page, opens it in Chromium and times its animation frames in two views of the same
 * battle. A wrapper around requestAnimationFrame collects the times in a global array of the page.
 * The clicks of startBattle and meet lead to a running fight; measureFrames then empties the
 * array, waits and gives what has gathered to summarise. All steps share one page and build on
 * each other, so their order counts.
 */
import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Page } from 'playwright-core';
import { BATTLE_PAGE, launchChromium, PACKAGE } from '../test/browser/chromium';
import { summarise } from './measure';

const REGIMENTS = 5;
const SECONDS = 6;

declare global {
  /** What the frames took, in ms. */
  var frameTimes: number[];
}

/** The whole page in a browser, while two armies meet: the work of a frame, without the browser's painting. */
export async function bench(): Promise<void> {
  execFileSync(process.execPath, ['tools/build.mjs']);
  const browser = await launchChromium();
  try {
    const page = await browser.newPage({ viewport: { width: 1920, height: 1080 } });
    // An init script runs before the page's own scripts, so they already find the wrapped
    // function. Playwright sends it as source text, so timeFrames can't use anything else from
    // this module.
    await page.addInitScript(timeFrames);
    await page.goto(pathToFileURL(join(PACKAGE, BATTLE_PAGE)).href);
    await startBattle(page);
    await meet(page);
    await measureFrames(page, 'a frame, the whole map in view');
    for (let i = 0; i < 3; i++) await page.click('#zoomIn');
    await measureFrames(page, 'a frame, close to the fight');
  } finally {
    await browser.close();
  }
}

function timeFrames(): void {
  const request = window.requestAnimationFrame.bind(window);
  globalThis.frameTimes = [];
  window.requestAnimationFrame = (work) =>
    request((now) => {
      const start = performance.now();
      work(now);
      globalThis.frameTimes.push(performance.now() - start);
    });
}

async function startBattle(page: Page): Promise<void> {
  await page.click('#launchDeployment');
  for (const choice of ['[data-faction="china"]', '[data-map="oasis"]']) await page.click(choice);
  await page.click(`#deploymentCounts button:nth-child(${REGIMENTS})`);
  await page.click('#deployButton');
  const map = await page.locator('#map').boundingBox();
  if (!map) throw new Error('There is no map to click');
  // One click for each regiment, in a column from 35 % of the map's height down to 35 + 4 × 7 = 63
  // %.
  for (let i = 0; i < REGIMENTS; i++) {
    await page.mouse.click(map.x + map.width * 0.55, map.y + map.height * (0.35 + 0.07 * i));
  }
}

/** Both armies march for three quarters of a minute before the first shot. Then nobody falls, so that all fight on. */
async function meet(page: Page): Promise<void> {
  await page.evaluate(() => {
    const model = window.OrvaneRiVoDesignModel;
    const { step } = model;
    // Health is filled up before the step, not after it, so one step would have to take 100 times
    // maxHp to kill. The original is held in `step`; calling model.step in here would never end.
    model.step = (battle, seconds) => {
      for (const unit of [...battle.units, ...battle.enemies]) unit.hp = 100 * unit.maxHp;
      return step(battle, seconds);
    };
  });
  await page.click('#demoButton');
  for (let i = 0; i < 2; i++) await page.click('#advance30');
  await page.click('#demoButton');
  await page.click('#fullMap');
  await page.click('#pauseButton');
  // Looking once a second costs the page less than looking at every frame. While there is no
  // state, the elapsed time counts as 0 and the waiting goes on.
  await page.waitForFunction(() => (globalThis.orvaneRiVoDesign?.getState().elapsed ?? 0) > 55, null, {
    polling: 1000,
  });
}

async function measureFrames(page: Page, name: string): Promise<void> {
  // Drops the frames of the opening, the zooming and the view before.
  await page.evaluate(() => globalThis.frameTimes.splice(0));
  await page.waitForTimeout(SECONDS * 1000);
  const { times, fighting } = await page.evaluate(() => {
    const battle = globalThis.orvaneRiVoDesign?.getState();
    const alive = [...(battle?.units ?? []), ...(battle?.enemies ?? [])].filter((unit) => unit.alive);
    return { times: globalThis.frameTimes, fighting: alive.length };
  });
  summarise(`${name}, ${fighting} units`, times);
}
