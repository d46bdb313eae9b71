/*
 * Checks the 3D view on one running battle: how it appears and takes orders, what it leaves in
 * graphics memory, and what happens when its context is lost. The page is opened once, and the
 * tests depend on their order. The first pauses the battle, and the last clicks the same button to
 * let it go on, so that one cannot run alone. The helpers at the end read the page's state or wait
 * for its own scene object to draw.
 */
import type { JSHandle, Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import type { Point } from '../../src/records/battleTypes';
import type { Scene } from '../../src/view3d/scene/scene';
import { LONGEST_WAIT } from '../longestWait.mjs';
import { battlePages, distance } from './battlePage';

const openBattlePage = battlePages({ threeD: true });
let page: Page;
let troubles: string[];

beforeAll(async () => {
  ({ page, troubles } = await openBattlePage());
  // Every pixel is computed without a graphics card.
  await page.setViewportSize({ width: 960, height: 560 });
  await page.click('#launchStart');
  await page.waitForFunction(() => orvaneRiVoDesign?.getPhase() === 'targeting');
  await page.mouse.click(250, 300);
  await page.waitForFunction(() => orvaneRiVoDesign?.getPhase() === 'running');
});

test('a few seconds after its start a battle is seen in 3D, and a tap on a slope sends a regiment there', async () => {
  // The view starts flat and changes only after some seconds, so this poll gets twice the longest
  // wait.
  await expect.poll(projection, { timeout: 2 * LONGEST_WAIT }).toBe('perspective');
  await page.click('#pauseButton');
  // The wheel acts where the pointer is, so the pointer has to be over the map first.
  await page.mouse.move(350, 300);
  await page.mouse.wheel(0, -300);
  await page.locator('#cameraPitch').fill('30');
  await page.click('#rotateRight');
  await expect.poll(async () => (await view())?.pitch).toBe(30);

  const slope = await steepestPlace();
  const screen = await page.evaluate(({ x, y }) => orvaneRiVoDesign?.worldToScreen(x, y), slope);
  if (!screen) throw new Error('The slope is out of sight');
  await page.click('[data-command="advance"]');
  // The way to the screen and back must agree: the click on the computed point has to find the
  // same ground again, though the view is tilted and turned.
  await page.mouse.click(screen.x, screen.y);
  const goals = await page.evaluate(() => orvaneRiVoDesign?.getState().formations.map(({ goal }) => goal));
  for (const goal of goals ?? []) expect(distance(goal, slope)).toBeLessThan(60);

  await page.mouse.move(350, 300);
  // Each try turns the wheel further, until the view is far enough away to become flat.
  const zoomOut = async () => {
    await page.mouse.wheel(0, 900);
    return projection();
  };
  await expect.poll(zoomOut, { interval: 500 }).toBe('orthographic');
  await expect.poll(() => page.isVisible('#sceneCanvas')).toBe(false);
  expect(troubles).toEqual([]);
});

test('every theme and every kind of object is drawn in each way, and nothing of it stays on the graphics card', async () => {
  await page.setViewportSize({ width: 400, height: 300 });
  const scene = await shownScene();
  const drawAll = () =>
    scene.evaluate((shown: Scene) => {
      const { renderer, units } = shown;
      if (!renderer || !units) throw new Error('There is no 3D view');
      for (const { id } of window.OrvaneRiVoMaps.definitions) {
        shown.setMap(id, window.OrvaneRiVoMaps.props(shown.T, id));
        shown.render(1);
      }
      // The samples stay in the scene for all six pictures, three shadow modes with two styles
      // each, and are taken out before anything is counted.
      const takeSamplesOut = units.showSamples();
      for (const mode of ['none', 'ground', 'realtime'] as const) {
        shown.setShadowMode(mode);
        // On the canvas, and through the pass that works on the picture afterwards.
        for (const renderStyle of ['none', 'soft']) {
          shown.setRendering({ renderStyle, groundMist: true, thickFog: true });
          shown.render(1);
        }
      }
      takeSamplesOut();
      // The renderer's own counts of geometries and textures, together with the number of shader
      // programs, show what is still held.
      const { memory, programs } = renderer.info;
      return { ...memory, programs: programs?.length };
    });
  // The first round may fill caches that rightly stay, so its counts are the measure, not zero. A
  // second round that ends higher has left something behind.
  const left = await drawAll();
  expect(await drawAll()).toEqual(left);
  expect(troubles).toEqual([]);
});

test('when the graphics card takes its context away, the battle goes on on the flat map', async () => {
  await shownScene();
  await page.evaluate(() => {
    const canvas = document.getElementById('sceneCanvas') as HTMLCanvasElement;
    // Asking a canvas again for the same kind of context gives the existing one, so this takes
    // away the context that the scene draws with.
    canvas.getContext('webgl2')?.getExtension('WEBGL_lose_context')?.loseContext();
  });
  await expect.poll(() => page.isVisible('#sceneCanvas')).toBe(false);
  expect(await page.isVisible('#terrainMap')).toBe(true);
  const before = await elapsed();
  await page.click('#pauseButton');
  await expect.poll(elapsed).toBeGreaterThan(before);
  expect(troubles).toEqual([]);
});

const view = () => page.evaluate(() => orvaneRiVoDesign?.getView());
const projection = async () => (await view())?.projection;
const elapsed = () => page.evaluate(() => orvaneRiVoDesign?.getState().elapsed ?? 0);

/** Of the places in the middle of the view. */
function steepestPlace(): Promise<Point> {
  return page.evaluate(() => {
    const { heightAt, inside } = window.OrvaneRiVoTerrain;
    const view = orvaneRiVoDesign?.getView();
    // With -1 even level ground beats the start value, so the first place inside the map is taken
    // at least.
    let steepest = { x: 0, y: 0, slope: -1 };
    for (let i = 0; view && i < 81; i++) {
      // The 81 steps form a grid of 9 by 9 places, 40 apart: step 0 lies 160 left of and above the
      // middle, step 40 on it, step 80 at 160 the other way.
      const x = view.x + 40 * ((i % 9) - 4);
      const y = view.y + 40 * (Math.floor(i / 9) - 4);
      const slope = Math.hypot(
        heightAt(x + 8, y) - heightAt(x - 8, y),
        heightAt(x, y + 8) - heightAt(x, y - 8),
      );
      if (inside(x, y) && slope > steepest.slope) steepest = { x, y, slope };
    }
    return steepest;
  });
}

/** The page's own 3D view, as soon as it draws. */
async function shownScene(): Promise<JSHandle<Scene>> {
  // Not awaited yet: the drawing that settles this promise is only set off below, so waiting here
  // would never end.
  const found = page.evaluateHandle(
    () =>
      new Promise<Scene>((show) => {
        const { prototype } = window.OrvaneRiVoScene;
        const { render } = prototype;
        // A plain function, because its this is the page's scene. The first call puts the old
        // method back, so just one picture passes through here.
        prototype.render = function (this: Scene, ...given) {
          prototype.render = render;
          render.apply(this, given);
          show(this);
        };
      }),
  );
  // Either click makes the scene draw: the toggle when the map is flat, the zoom when the 3D view
  // is already there.
  if ((await projection()) !== 'perspective') await page.dispatchEvent('#mapModeToggle', 'click');
  else await page.dispatchEvent('#zoomIn', 'click');
  return found;
}
