import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { battlePages, phase, showsControls } from './battlePage';
import { middleOf } from './fingers';

const openBattlePage = battlePages();
let page: Page;
let troubles: string[];

beforeEach(async () => {
  ({ page, troubles } = await openBattlePage());
  // Its second click gives no goal.
  await page.dblclick('#launchStart');
  await expect.poll(() => phase(page)).toBe('targeting');
  // Where a badge covers the ground, the first goal lies below it.
  const badge = await middleOf(page, '.world-badge');
  await page.mouse.click(badge.x, badge.y);
  await expect.poll(() => phase(page)).toBe('running');
});

test('a front line is placed with two taps, moved, painted and taken away', async () => {
  await page.click('[data-signal="front"]');
  await expect.poll(() => showsControls(page)).toBe(false);
  await page.mouse.click(420, 300);
  await page.mouse.click(430, 520);
  const handle = page.locator('.battle-map-signal[data-kind="front"]');
  await expect.poll(() => handle.count()).toBe(1);
  expect(await showsControls(page)).toBe(false);
  // Where the command panel was, a press counts as well.
  await page.mouse.click(1100, 400);
  expect(await showsControls(page)).toBe(true);

  await expect.poll(() => handle.isVisible()).toBe(true);
  const before = await handle.boundingBox();
  await page.mouse.move(423, 410);
  await page.mouse.down();
  await page.mouse.move(523, 430, { steps: 6 });
  await page.mouse.up();
  await expect.poll(async () => (await handle.boundingBox())?.x).toBeCloseTo((before?.x ?? 0) + 100, 0);
  // The controls stay for two seconds: too short for a click that waits until a slow page holds still.
  await page.dispatchEvent('.battle-map-signal [title="红色"]', 'click');
  await expect.poll(() => handle.evaluate(({ style }) => style.color)).toBe('rgb(220, 82, 90)');
  await page.mouse.click(523, 430);
  await page.dispatchEvent('.battle-map-signal [title="清除标记"]', 'click');
  expect(await handle.count()).toBe(0);
  expect(troubles).toEqual([]);
});

test('a tapped badge offers its regiment for two seconds, and then the page is as before', async () => {
  await page.mouse.move(600, 500);
  await page.mouse.move(610, 500);
  // The badge marches on with its regiment, so it never holds still for an ordinary click.
  const badge = await middleOf(page, '.world-badge');
  await page.mouse.click(badge.x, badge.y);
  await expect.poll(() => page.isVisible('#quickDefend')).toBe(true);
  await expect.poll(() => showsControls(page)).toBe(false);
  await expect.poll(() => showsControls(page)).toBe(true);
  expect(await page.isVisible('#quickDefend')).toBe(false);
  expect(await page.evaluate(() => orvaneRiVoDesign?.getState().selectedFormation)).toBe(null);
  expect(troubles).toEqual([]);
});
