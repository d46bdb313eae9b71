import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { battlePages, openDialogs, phase, startBattle } from './battlePage';

const openBattlePage = battlePages();
let page: Page;
let troubles: string[];

beforeEach(async () => {
  ({ page, troubles } = await openBattlePage());
});

test('a battle starts with one click, steps with the clock on the wall, and stands still while it is paused', async () => {
  expect(await openDialogs(page)).toEqual(['launchDialog']);
  await startBattle(page);
  expect(await openDialogs(page)).toEqual([]);
  const before = await elapsed();
  await page.waitForTimeout(1500);
  const after = await elapsed();
  // A busy machine may lose time, but never gains any.
  expect(after - before).toBeGreaterThan(0.5);
  expect(after - before).toBeLessThan(2.5);
  await page.click('#pauseButton');
  const paused = await elapsed();
  await page.mouse.move(1100, 30);
  // What a tap has brought up fades for a while.
  await expect.poll(() => page.evaluate(writes), { timeout: 20_000 }).toEqual([]);
  expect(await elapsed()).toBe(paused);
  expect(troubles).toEqual([]);
});

test('shots leave the guns where they are drawn', async () => {
  const barrel = () =>
    window.OrvaneRiVoProjectiles.weaponMount({ x: 0, y: 0, type: 'artillery' }, 'shell').length;
  expect(await page.evaluate(barrel)).toBe(34);
});

test('Escape leads from the choices back to the launch dialog, and not out of it', async () => {
  await page.click('#launchDeployment');
  expect(await openDialogs(page)).toEqual(['deploymentDialog']);
  for (let i = 0; i < 3; i++) {
    await page.keyboard.press('Escape');
    expect(await openDialogs(page)).toEqual(['launchDialog']);
  }
  expect(troubles).toEqual([]);
});

test('a battle that its player does not want to give up after all goes on as it was', async () => {
  await startBattle(page);
  await page.click('#newGame');
  expect(await isPaused()).toBe(true);
  await page.click('#closeMatchAction');
  await expect.poll(isPaused).toBe(false);

  await page.click('#surrenderGame');
  await page.click('#confirmMatchAction');
  await expect.poll(() => page.evaluate(() => orvaneRiVoDesign?.getState().result?.reason)).toBe('surrender');
  expect(troubles).toEqual([]);
});

test('a battle that the computer leads takes no orders until its player takes it back', async () => {
  await startBattle(page);
  const orders = page.locator('#commands button, #countButtons button, .officers button, [data-signal]');
  const idle = () =>
    orders.evaluateAll((buttons) => buttons.every((button) => (button as HTMLButtonElement).disabled));
  await page.click('#hostGame');
  await page.click('#toggleHost');
  await page.click('#watchCurrentHost');
  await expect.poll(idle).toBe(true);
  await page.click('#takeoverHost');
  await expect.poll(idle).toBe(false);
  expect(await page.isVisible('#takeoverHost')).toBe(false);
  expect(troubles).toEqual([]);
});

test('a battle outlives its page: it goes on after the next start, and its result ends it', async () => {
  await startBattle(page);
  await page.waitForTimeout(1000);
  await expectRecordings(1);
  const left = await elapsed();
  await page.evaluate(storeNothingWhileLeaving);
  await page.reload();
  await page.click('#launchDeployment');
  await page.click('#resumeSolo');
  await expect.poll(() => phase(page)).toBe('running');
  expect(await openDialogs(page)).toEqual([]);
  // Not a moment is lost.
  expect(await elapsed()).toBeGreaterThanOrEqual(left);
  expect(await elapsed()).toBeLessThan(left + 3);
  // The new page records it anew.
  await expectRecordings(2);

  await page.click('#surrenderGame');
  await page.click('#confirmMatchAction');
  await page.waitForSelector('#resultDialog[open]');
  await page.reload();
  await page.click('#launchDeployment');
  expect(await page.isVisible('#resumeSolo')).toBe(false);
  expect(troubles).toEqual([]);
});

/** A look into the library also stores what was recorded so far. */
async function expectRecordings(count: number): Promise<void> {
  await page.click('#battleHistory');
  await expect.poll(() => page.innerText('#historyTitle')).toBe(`本地回看 · ${count} 局`);
  await page.keyboard.press('Escape');
}

/** As Safari does. */
function storeNothingWhileLeaving(): void {
  const refuse = () => {
    IDBDatabase.prototype.transaction = () => {
      throw new DOMException('The page is on its way out', 'AbortError');
    };
  };
  addEventListener('beforeunload', refuse);
}

/** Names what the page writes to within a second, apart from its own speed. */
async function writes(): Promise<string[]> {
  const written = new Set<string>();
  const observer = new MutationObserver((records) => {
    for (const { target, attributeName } of records) {
      const element = target instanceof Element ? target : target.parentElement;
      if (element && element.id !== 'cpuValue' && element.id !== 'fpsValue') {
        written.add(`${element.tagName} ${element.id} ${attributeName}`);
      }
    }
  });
  const everything = { subtree: true, attributes: true, childList: true, characterData: true };
  observer.observe(document.documentElement, everything);
  await new Promise((resolve) => setTimeout(resolve, 1000));
  observer.disconnect();
  return [...written];
}

function elapsed(): Promise<number> {
  return page.evaluate(() => orvaneRiVoDesign?.getState().elapsed ?? 0);
}

function isPaused(): Promise<boolean | undefined> {
  return page.evaluate(() => orvaneRiVoDesign?.getView().paused);
}
