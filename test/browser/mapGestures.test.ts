/*
 * Drives the battle map with a mouse and with raw touch events, then checks which ground lies
 * where on the screen. One page, opened and paused in a running battle, serves every test, so
 * goals and markers from one test are still there in the next. Most checks read the ground under a
 * screen point before a gesture and expect it under the point where the gesture ends. The small
 * functions at the end send the touches and read view, ground and goals back from the page.
 */
import type { CDPSession, Page } from 'playwright-core';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import type { Point } from '../../src/records/battleTypes';
import { battlePages, distance, showsControls } from './battlePage';
import { middleOf } from './fingers';

const openBattlePage = battlePages();
let page: Page;
let troubles: string[];
let devtools: CDPSession;

beforeAll(async () => {
  ({ page, troubles } = await openBattlePage());
  // Playwright itself offers no dragging or spreading with fingers, so touches are sent through
  // this session.
  devtools = await page.context().newCDPSession(page);
  await page.click('#launchStart');
  await page.waitForFunction(() => orvaneRiVoDesign?.getPhase() === 'targeting');
  await page.mouse.click(600, 380);
  await page.waitForFunction(() => orvaneRiVoDesign?.getPhase() === 'running');
  // The regiments keep their places, so that a busy machine changes nothing.
  await page.click('#pauseButton');
});
beforeEach(async () => {
  // The zooms expected below, such as 1.5 after a double tap, count from a view at zoom 1, so
  // every test has to start there.
  await page.click('#fullMap');
});

test('the mouse takes the map along: by its wheel, by a drag, and over the small map', async () => {
  const from = { x: 620, y: 340 };
  const held = await groundAt(from);
  await page.mouse.move(from.x, from.y);
  await page.mouse.wheel(0, -300);
  // A wheel step of -300 at 0.0015 per unit gives 0.45, so the zoom grows from 1 to about 1.57.
  await expect.poll(zoom).toBeCloseTo(Math.exp(0.45));
  expect(distance(await groundAt(from), held)).toBeLessThan(1);

  await page.mouse.down({ button: 'right' });
  await page.mouse.move(540, 420, { steps: 8 });
  await page.mouse.up({ button: 'right' });
  // The pointer went 80 pixels left and 80 down, and the ground first held at 620, 340 must have
  // gone with it, through zoom and drag alike.
  expect(distance(await groundAt({ x: 540, y: 420 }), held)).toBeLessThan(1);

  const small = await page.locator('#miniMap').boundingBox();
  if (!small) throw new Error('There is no small map');
  await page.mouse.click(small.x + small.width / 4, small.y + small.height / 2);
  const { width, height } = await fieldSize();
  // A press at a quarter of the width and half of the height has to bring the view to the same
  // share of the field.
  expect(distance(await view(), { x: width / 4, y: height / 2 })).toBeLessThan(100);
  expect(troubles).toEqual([]);
});

test('two quick taps on free ground zoom in', async () => {
  // A slow machine would stretch the pause between two real ones.
  await page.evaluate(() => {
    // The events bubble like real ones, so listeners on elements around the map receive them too.
    const pointer = { clientX: 600, clientY: 400, pointerId: 9, pointerType: 'mouse', bubbles: true };
    for (const type of ['pointerdown', 'pointerup', 'pointerdown', 'pointerup']) {
      document.getElementById('map')?.dispatchEvent(new PointerEvent(type, pointer));
    }
  });
  await expect.poll(zoom).toBeCloseTo(1.5);
  expect(troubles).toEqual([]);
});

test('fingers move the map and spread it, up to the largest flat zoom', async () => {
  await touch([
    [
      { x: 450, y: 400 },
      { x: 330, y: 400 },
    ],
    [
      { x: 550, y: 400 },
      { x: 670, y: 400 },
    ],
  ]);
  // The fingers start 100 pixels apart and end 340 apart, which alone would give 3.4. Exactly 2
  // shows that the limit holds.
  expect(await zoom()).toBe(2);

  const held = await groundAt({ x: 600, y: 400 });
  await touch([
    [
      { x: 600, y: 400 },
      { x: 500, y: 330 },
    ],
  ]);
  expect(distance(await groundAt({ x: 500, y: 330 }), held)).toBeLessThan(1);
  expect(troubles).toEqual([]);
});

test('a finger chooses a regiment by its badge and sends it off', async () => {
  const free = { x: 700, y: 560 };
  await tap(free);
  await tap(await middleOf(page, '.world-badge'));
  const target = { x: 480, y: 440 };
  const place = await groundAt(target);
  await tap(target);
  // The goal is read from the first formation, so the first badge on the page has to be the one
  // that belongs to it.
  await expect.poll(async () => distance(await goal(), place)).toBeLessThan(60);
  // Another tap turns the order, and the one after that only brings the controls back.
  const restore = async () => {
    await tap(free);
    return showsControls(page);
  };
  // Every poll taps again, so the interval is also the pause between taps, and tapping stops as
  // soon as the controls are back.
  await expect.poll(restore, { interval: 500 }).toBe(true);
  // The extra taps fell on other ground, yet the goal must not have followed them.
  expect(distance(await goal(), place)).toBeLessThan(60);
  expect(troubles).toEqual([]);
});

test('a finger sets a marker and moves it, and the map stays', async () => {
  await page.click('[data-signal="target"]');
  await tap({ x: 500, y: 350 });
  await tap({ x: 700, y: 560 });
  const pin = page.locator('.battle-map-signal');
  await expect.poll(() => pin.isVisible()).toBe(true);
  const before = await pin.boundingBox();
  const seen = await view();
  // The drag starts where the first tap set the marker. Beginning elsewhere, it would move the map
  // instead.
  await touch([
    [
      { x: 500, y: 350 },
      { x: 560, y: 410 },
    ],
  ]);
  await expect.poll(async () => (await pin.boundingBox())?.x).toBeCloseTo((before?.x ?? 0) + 60, 0);
  expect(await view()).toEqual(seen);
  expect(troubles).toEqual([]);
});

/** Fingers go down together, each moves from its first point to its second, and all go up. */
async function touch(tracks: [Point, Point][]): Promise<void> {
  const steps = 10;
  // Every event carries the full list of fingers still down, hence none for touchEnd. The index
  // serves as id, so a finger stays the same one from step to step.
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', share: number) =>
    devtools.send('Input.dispatchTouchEvent', {
      type,
      touchPoints:
        type === 'touchEnd'
          ? []
          : tracks.map(([from, to], id) => ({
              x: from.x + (to.x - from.x) * share,
              y: from.y + (to.y - from.y) * share,
              id,
            })),
    });
  await send('touchStart', 0);
  // The share runs from 0.1 to 1, so a finger going from 600 to 500 is first seen at 590 and ends
  // exactly on its goal.
  for (let step = 1; step <= steps; step++) await send('touchMove', step / steps);
  await send('touchEnd', 1);
}

async function tap(point: Point): Promise<void> {
  await touch([[point, point]]);
}

async function view(): Promise<{ x: number; y: number; zoom: number }> {
  // Without a game object the result is all zeros, and a check then fails on its numbers instead
  // of on an exception.
  return page.evaluate(() => {
    const { x = 0, y = 0, zoom = 0 } = orvaneRiVoDesign?.getView() ?? {};
    return { x, y, zoom };
  });
}

async function zoom(): Promise<number> {
  return (await view()).zoom;
}

function groundAt({ x, y }: Point): Promise<Point | null | undefined> {
  // The page function takes a single argument, so both coordinates travel in one array.
  return page.evaluate(([left, top]) => orvaneRiVoDesign?.screenToWorld(left, top), [x, y]);
}

function goal(): Promise<Point | null | undefined> {
  return page.evaluate(() => orvaneRiVoDesign?.getState().formations[0].goal);
}

function fieldSize(): Promise<{ width: number; height: number }> {
  return page.$eval('#miniMap', (map) => {
    // The viewBox of the small map is measured in units of the field, not in pixels.
    const { width, height } = (map as SVGSVGElement).viewBox.baseVal;
    return { width, height };
  });
}
