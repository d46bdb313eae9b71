/*
 * Works the panels around the map, from the guide and the reference tables to the switches and the
 * 3D view, and checks that they fit, close again and keep what was chosen. The first group shares
 * one page and one battle, so its tests return to a window of 1024 by 640 and close what they
 * opened before the next one starts. Its last test begins a new battle and reloads the page, and
 * therefore has to stay last. The second group opens a page with 3D, and the functions at the end
 * measure the reference sheet from inside the page.
 */
import type { Page } from 'playwright-core';
import { beforeAll, describe, expect, test } from 'vitest';
import { battlePages, distance, phase, startBattle } from './battlePage';
import { hardToPress, middleOf } from './fingers';

/**
 * The text must match as a whole, and the section narrows the search, so a label has to be unique
 * only within its section.
 */
const press = (page: Page, section: string, label: string) =>
  page.click(`[data-performance-section="${section}"] button:text-is("${label}")`);
/**
 * The answer is the text 'true' or 'false', or null without the attribute, so it is compared with
 * a string.
 */
const isPressed = (page: Page, section: string, label: string) =>
  page.getAttribute(`[data-performance-section="${section}"] button:text-is("${label}")`, 'aria-pressed');

describe('over a battle on the flat map', () => {
  const openBattlePage = battlePages();
  let page: Page;
  let troubles: string[];

  beforeAll(async () => {
    ({ page, troubles } = await openBattlePage());
    await page.setViewportSize({ width: 1024, height: 640 });
    await startBattle(page);
  });

  test('the guide leads a newcomer to his first order', async () => {
    await page.click('#beginnerGuideButton');
    const hint = page.locator('.guide-caption', { hasText: '点编号' });
    await expect.poll(() => hint.isVisible()).toBe(true);
    const badge = await middleOf(page, '#worldBadges .world-badge');
    await page.mouse.click(badge.x, badge.y);
    // The ground under the point is read before the click, so the goal is compared with what lay
    // there when the order was given.
    const goal = await page.evaluate(() => orvaneRiVoDesign?.screenToWorld(480, 300));
    await page.mouse.click(480, 300);
    const goals = () => page.evaluate(() => orvaneRiVoDesign?.getState().formations.map((one) => one.goal));
    await expect.poll(async () => distance((await goals())?.[0], goal)).toBeLessThan(60);
    // It ends the order, and leaves the guide open for the next one.
    await page.keyboard.press('Escape');
    await expect.poll(() => page.isVisible('#topBar')).toBe(true);
    await page.click('#beginnerGuide button');
    // The guide must be gone from the document, not just hidden.
    expect(await page.locator('#beginnerGuide').count()).toBe(0);
  });

  test('the map takes the whole window, and the command panel comes out of its edge', async () => {
    const width = () => page.$eval('#mapShell', ({ clientWidth }) => clientWidth);
    const before = await width();
    await page.click('#immersiveToggle');
    // This is the full width set for the window, so nothing is left beside the map.
    await expect.poll(width).toBe(1024);
    await expect.poll(() => page.isVisible('#commandPanel')).toBe(false);
    await page.click('#commandEdge');
    await expect.poll(() => page.isVisible('#commandPanel')).toBe(true);
    await page.keyboard.press('Escape');
    await expect.poll(width).toBe(before);
    expect(await page.textContent('#immersiveToggle')).toBe('全屏');
  });

  test('all six factions are compared without scrolling, in both eras', async () => {
    await page.click('#equipmentReference');
    // With two kinds and two eras each size is checked four times, which makes sixteen layouts.
    // The last size is the one that the following tests expect.
    for (const [width, height] of [
      [360, 560],
      [568, 320],
      [844, 390],
      [1024, 640],
    ]) {
      await page.setViewportSize({ width, height });
      for (const kind of ['units', 'weapons']) {
        for (const era of ['1970', '2030']) {
          await page.click(`[data-reference-era="${era}"]`);
          await page.click(`[data-reference-kind="${kind}"]`);
          // Six factions and the column that names the rows make seven.
          expect(await page.locator('#referenceSheet table').first().locator('thead th').count()).toBe(7);
          expect(await page.isVisible('#referenceCapabilities')).toBe(true);
          // It is fitted with the next frame.
          await expect.poll(() => page.evaluate(overflow)).toEqual({ across: 0, down: 0 });
          // Any table fits if it is shrunk far enough, so the letters must also keep a readable
          // height.
          expect(await page.evaluate(letterHeight)).toBeGreaterThan(4.5);
        }
      }
    }
    await page.keyboard.press('Escape');
    expect(await page.isVisible('#referencePanel')).toBe(false);
    // Closing the panel gives the focus back to the button that opened it.
    expect(await page.evaluate(() => document.activeElement?.id)).toBe('equipmentReference');
  });

  test('all switches are in sight, and a press beside them only closes the panel', async () => {
    // As text, the goal can be compared by value, and a goal of null works as well.
    const before = await page.evaluate(() => JSON.stringify(orvaneRiVoDesign?.getState().formations[0].goal));
    // With this command waiting for its target, a press that got through to the map would set a
    // new goal and show up below.
    await page.click('[data-command="advance"]');
    await page.click('#performanceToggle');
    const outside = await page.$$eval('.performance-choices button', (buttons) =>
      buttons.filter((button) => {
        const { left, top, right, bottom } = button.getBoundingClientRect();
        return left < 0 || top < 0 || right > innerWidth || bottom > innerHeight;
      }),
    );
    expect(outside).toEqual([]);
    await page.mouse.click(748, 600);
    expect(await page.isVisible('.performance-options')).toBe(false);
    expect(await page.evaluate(() => JSON.stringify(orvaneRiVoDesign?.getState().formations[0].goal))).toBe(
      before,
    );
    // The command is still waiting, and would take the first press of the next test as its target.
    await page.keyboard.press('Escape');
  });

  test.each([
    [1200, 700],
    [1001, 700],
    [960, 700],
    [720, 860],
    [641, 700],
    [420, 800],
  ])('a part of a desktop, %i × %i pixels, has room for all controls', async (width, height) => {
    // A page that is served has one more.
    await page.$eval('#updateGame', (button) => button.toggleAttribute('hidden', false));
    await page.setViewportSize({ width, height });
    // The layout may settle only after the window has changed, so the list of controls that are
    // hard to press is polled until it is empty.
    await expect.poll(() => hardToPress(page, '#app', 14)).toEqual([]);
    await page.setViewportSize({ width: 1024, height: 640 });
  });

  test('a clean screen has a way back, also when a dialog opens over it', async () => {
    await page.click('#cleanScreen');
    expect(await page.isVisible('#topBar')).toBe(false);
    // A modal dialog lies above everything outside it and blocks it, so the way back can be
    // pressed only if it moves into the dialog.
    await page.evaluate(() => (document.getElementById('hostDialog') as HTMLDialogElement).showModal());
    await expect.poll(() => page.locator('#hostDialog #cleanRestore').isVisible()).toBe(true);
    await page.click('#cleanRestore');
    // The button brings the controls back but must not close the dialog around it. Escape does
    // that afterwards.
    expect(await page.isVisible('#hostDialog')).toBe(true);
    await page.keyboard.press('Escape');

    // The place is measured while the button can be seen. A second press at the same spot must
    // then undo the first.
    const place = await middleOf(page, '#cleanScreen');
    await page.click('#cleanScreen');
    await page.mouse.click(place.x, place.y);
    expect(await page.isVisible('#topBar')).toBe(true);
    expect(await page.isVisible('#cleanRestore')).toBe(false);
  });

  test('choices hold at once and after the page is opened again; a fresh battle has all effects and sounds', async () => {
    await page.click('#performanceToggle');
    // The look of the ground is a CSS filter on the scene, empty until a choice sets one.
    const filter = () => page.evaluate(() => document.getElementById('groundScene')?.style.filter);
    expect(await filter()).toBe('');
    await press(page, 'render', '战损');
    expect(await filter()).toContain('saturate');
    await press(page, 'tests', '实时监测');
    expect(await page.isVisible('#battleTelemetry')).toBe(false);
    await press(page, 'interface', '关闭提示');
    await press(page, 'effects', '烟雾');
    await press(page, 'sounds', '爆炸');
    await press(page, 'fog', '红色');
    await page.click('#performance-close');

    // The click is made on the element itself, because page.click would wait for a button that may
    // be out of sight.
    await page.evaluate(() => document.getElementById('resetDemo')?.click());
    await startBattle(page);
    await page.click('#performanceToggle');
    // Smoke and explosions were chosen above, but a new battle goes back to all effects and all
    // sounds. The render style and the fog color stay as chosen.
    const kept = [
      ['effects', '全部特效'],
      ['sounds', '全部声音'],
      ['render', '战损'],
      ['fog', '红色'],
    ] as const;
    // The label is passed as the message, so a failure names its switch.
    for (const [section, label] of kept) expect(await isPressed(page, section, label), label).toBe('true');

    await page.reload();
    await startBattle(page);
    expect(await filter()).toContain('saturate');
    expect(await page.isVisible('#battleTelemetry')).toBe(false);
    // Hints were turned off before the reload, and the button of the guide stays away with them.
    expect(await page.locator('#beginnerGuideButton').count()).toBe(0);
    await page.click('#performanceToggle');
    // Unlike the render style, the red fog does not outlive the reload and is grey again.
    expect(await isPressed(page, 'fog', '灰色')).toBe('true');
    expect(troubles).toEqual([]);
  });
});

describe('with a 3D view', () => {
  const openBattlePage = battlePages({ threeD: true });

  test('the player switches it off and on again, and sees it at once', async () => {
    const { page, troubles } = await openBattlePage();
    await page.setViewportSize({ width: 960, height: 560 });
    await startBattle(page);
    await page.click('#pauseButton');
    await page.click('#performanceToggle');
    await press(page, 'three', '完全关闭');
    // There is nothing left to change to.
    await expect.poll(() => page.isVisible('#mapModeToggle')).toBe(false);
    await press(page, 'three', '打开3d视图');
    // The 3D canvas has to appear from this one press, without the map mode being switched as
    // well.
    await expect.poll(() => page.isVisible('#sceneCanvas')).toBe(true);
    expect(await isPressed(page, 'three', '正常显示')).toBe('true');
    // The battle was paused above, but a pause is not a phase of its own, so it still counts as
    // running.
    expect(await phase(page)).toBe('running');
    expect(troubles).toEqual([]);
  });
});

/** In pixels of the window. */
function letterHeight(): number {
  const sheet = document.getElementById('referenceSheet') as HTMLElement;
  const cell = sheet.querySelector('td') as HTMLElement;
  // The font size ignores a scaling of the sheet, so it is multiplied by shown width over laid-out
  // width. Letters of 12 pixels in a sheet of 1000 shown at 500 come out as 6.
  return (
    (Number.parseFloat(getComputedStyle(cell).fontSize) * sheet.getBoundingClientRect().width) /
    sheet.offsetWidth
  );
}

/** Pixels by which the sheet is larger than what shows it. */
function overflow() {
  const viewport = document.getElementById('referenceViewport');
  // Null never equals the expected zeros, so a missing viewport fails the check instead of passing
  // as a perfect fit.
  if (!viewport) return null;
  const { scrollWidth, clientWidth, scrollHeight, clientHeight } = viewport;
  return { across: scrollWidth - clientWidth, down: scrollHeight - clientHeight };
}
