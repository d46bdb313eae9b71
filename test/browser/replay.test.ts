import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BATTLE_PAGE, launchChromium, openPage, PACKAGE } from './chromium';

let browser: Browser;
let page: Page;
let troubles: string[];

beforeAll(async () => {
  browser = await launchChromium();
  ({ page, troubles } = await openPage(browser, pathToFileURL(join(PACKAGE, BATTLE_PAGE)).href));
  page.on('dialog', (question) => question.accept());
});
afterAll(async () => {
  await browser?.close();
});

test('a battle is found in the library, watched, saved as a file, deleted and imported again', async () => {
  await fightAndSurrender();
  const fought = await shownBattle();

  await page.click('#restartMatch');
  await page.click('#deploymentHistory');
  const row = page.locator('.history-row');
  await expect.poll(() => row.innerText()).toContain('已结束 · 失败');
  expect(await page.innerText('#historyTitle')).toBe('本地回看 · 1 局');
  const download = page.waitForEvent('download');
  await row.getByRole('button', { name: '导出' }).click();
  const file = await (await download).path();

  await row.getByRole('button', { name: '回看', exact: true }).click();
  await expect.poll(isReplay).toBe(true);
  await watchTo('end');
  expect(await shownBattle()).toEqual(fought);
  expect(await page.innerText('#replayPlay')).toBe('播放');
  expect(await watchTo('start')).toBeLessThan(500);
  await page.click('#replayExit');
  expect(await isReplay()).toBe(false);
  expect(await page.$$eval('dialog[open]', (open) => open.map(({ id }) => id))).toEqual(['deploymentDialog']);

  await page.click('#deploymentHistory');
  await row.getByRole('button', { name: '删除' }).click();
  await expect.poll(() => page.innerText('#historyList')).toBe('暂无战局');
  await page.setInputFiles('#battleFile', {
    name: 'x.json',
    mimeType: '',
    buffer: Buffer.from('{"format": 1}'),
  });
  await expect.poll(() => page.innerText('#historyStatus')).toBe('不是支持的战局文件');
  await page.setInputFiles('#battleFile', { name: 'x.json', mimeType: '', buffer: readFileSync(file) });
  await expect.poll(() => row.innerText()).toContain('外部战局 · ');
  await row.getByRole('button', { name: '回看', exact: true }).click();
  await expect.poll(isReplay).toBe(true);
  await watchTo('end');
  expect(await shownBattle()).toEqual(fought);
  expect(troubles).toEqual([]);
});

async function fightAndSurrender(): Promise<void> {
  await page.evaluate(() => {
    const model = window.OrvaneRiVoDesignModel;
    const { start } = model;
    model.start = (battle, count, faction) => {
      const started = start(battle, count, faction);
      setTimeout(() => {
        while (battle.phase === 'targeting') model.mapClick(battle, 1500, 1000, {});
        // The armies meet after some two minutes.
        model.advance(battle, 110);
      });
      return started;
    };
  });
  await page.click('#launchStart');
  await expect
    .poll(() => page.evaluate(() => orvaneRiVoDesign?.getState().elapsed), { timeout: 60_000 })
    .toBeGreaterThan(117);
  await page.click('#surrenderGame');
  await page.click('#confirmMatchAction');
  await page.waitForSelector('#resultDialog[open]');
}

/** What a replay must show as the battle did. */
function shownBattle() {
  return page.evaluate(() => {
    const { elapsed, enemyLosses, losses, result, units } = orvaneRiVoDesign?.getState() ?? {};
    return { elapsed, enemyLosses, losses, result, units: units?.map(({ id, x, y, hp }) => [id, x, y, hp]) };
  });
}

function isReplay(): Promise<boolean> {
  return page.evaluate(() => orvaneRiVoDesign?.getState().isReplay === true);
}

/** Moves the slider and answers the ms until the battle of that time is shown. */
function watchTo(place: 'start' | 'end'): Promise<number> {
  return page.evaluate(async (place) => {
    const bar = document.querySelector<HTMLElement>('#replayControls');
    const slider = document.querySelector<HTMLInputElement>('#replaySeek');
    if (!bar || !slider) throw new Error('There is no bar');
    bar.hidden = false;
    const time = place === 'end' ? Number(slider.max) : 111;
    const begin = performance.now();
    // Chosen twice: a slider reports while it is dragged and when it is let go.
    slider.step = 'any';
    slider.value = String(time);
    slider.dispatchEvent(new Event('input'));
    slider.value = String(time);
    slider.dispatchEvent(new Event('change'));
    while (Math.abs((orvaneRiVoDesign?.getState().elapsed ?? 0) - time) > 0.2) {
      if (performance.now() - begin > 5000) throw new Error(`The replay doesn't get to ${time}`);
      await new Promise((resolve) => setTimeout(resolve, 5));
    }
    return performance.now() - begin;
  }, place);
}
