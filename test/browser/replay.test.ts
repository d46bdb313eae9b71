import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { LONGEST_WAIT } from '../longestWait.mjs';
import { battlePages, openDialogs, startBattle } from './battlePage';

declare global {
  /** Bytes of the video that is being recorded. */
  var filmed: number;
}

const openBattlePage = battlePages();
let page: Page;
let troubles: string[];

beforeEach(async () => {
  ({ page, troubles } = await openBattlePage());
  page.on('dialog', (question) => question.accept());
});

test('a battle is watched, kept as a file, deleted and imported again, and always ends as it did', async () => {
  await fightUntil(117);
  await page.click('#surrenderGame');
  await page.click('#confirmMatchAction');
  await page.waitForSelector('#resultDialog[open]');
  const fought = await shownBattle();
  await page.click('#restartMatch');

  await page.click('#deploymentHistory');
  const row = page.locator('.history-row');
  await expect.poll(() => row.innerText()).toContain('已结束 · 失败');
  const file = await savedFile(() => row.getByRole('button', { name: '导出' }).click());
  await watch();
  await expectEnd(fought);
  // A busy machine may need more tries.
  const jump = async () => Math.min(await seek(112), await seek(116), await seek(111));
  await expect.poll(jump).toBeLessThan(500);
  await page.click('#replayExit');
  expect(await openDialogs(page)).toEqual(['deploymentDialog']);

  await page.click('#deploymentHistory');
  await row.getByRole('button', { name: '删除' }).click();
  await expect.poll(() => page.innerText('#historyList')).toBe('暂无战局');
  const colors = nextStatusColors();
  await importFile(Buffer.from('Dear player'));
  await expect.poll(() => page.innerText('#historyStatus')).toBe('不是支持的战局文件');
  // That something goes on is no failure.
  expect(new Set(await colors).size).toBe(2);
  await importFile(readFileSync(file));
  await expect.poll(() => row.innerText()).toContain('外部战局 · ');
  await watch();
  await expectEnd(fought);
  expect(troubles).toEqual([]);
});

test('a running battle waits behind its own replay, which can be filmed', async () => {
  // A test has nobody who chooses a screen.
  await page.evaluate(() => {
    navigator.mediaDevices.getDisplayMedia = async () => {
      const canvas = document.createElement('canvas');
      const brush = canvas.getContext('2d');
      setInterval(() => brush?.fillRect(0, 0, Math.random() * 300, 150), 50);
      return canvas.captureStream();
    };
    globalThis.filmed = 0;
    const { start } = MediaRecorder.prototype;
    MediaRecorder.prototype.start = function (...given) {
      this.addEventListener('dataavailable', ({ data }) => {
        globalThis.filmed += data.size;
      });
      start.apply(this, given);
    };
  });
  await fightUntil(115);
  const marker = page.locator('.battle-map-signal[data-kind="target"]');
  await page.click('[data-signal="target"]');
  // The second click only brings the controls back.
  for (const x of [500, 700]) await page.mouse.click(x, 400);
  await expect.poll(() => marker.isVisible()).toBe(true);
  await page.click('#demoButton');
  await page.click('#battleHistory');
  const { elapsed = 0 } = await shownBattle();
  expect(await page.locator('.history-row').getByRole('button', { name: '删除' }).isDisabled()).toBe(true);
  await watch();
  // The bar takes the banner's place, also when the live battle still asks for goals.
  const banner = page.locator('#deploymentCue');
  await expect.poll(() => banner.evaluate((cue) => getComputedStyle(cue).opacity)).toBe('0');
  // They are about the live battle.
  expect([await marker.isVisible(), await page.isVisible('#demoPanel')]).toEqual([false, false]);
  const video = await savedFile(async () => {
    await page.click('#replayVideo');
    await expect.poll(() => page.innerText('#replayVideo')).toBe('停止录制');
    await page.waitForFunction(() => filmed > 0);
    await page.click('#replayVideo');
  });
  expect(readFileSync(video).length).toBeGreaterThan(100);

  await page.click('#replayExit');
  const back = await shownBattle();
  await expect.poll(() => marker.isVisible()).toBe(true);
  expect(back.elapsed).toBeGreaterThanOrEqual(elapsed);
  await expect.poll(async () => (await shownBattle()).elapsed).toBeGreaterThan(back.elapsed ?? 0);
  expect(troubles).toEqual([]);
});

async function fightUntil(time: number): Promise<void> {
  // The armies meet after some two minutes.
  await startBattle(page, 110);
  await expect.poll(async () => (await shownBattle()).elapsed).toBeGreaterThan(time);
}

/** What a replay must show as the battle did. */
function shownBattle() {
  return page.evaluate(() => {
    const { elapsed, enemyLosses, losses, result, units } = orvaneRiVoDesign?.getState() ?? {};
    const forces = units?.map(({ id, x, y, hp }) => [id, x, y, hp]);
    const flags = [...document.querySelectorAll<HTMLImageElement>('.clock-factions img')].map(
      ({ alt }) => alt,
    );
    return { elapsed, enemyLosses, losses, result, forces, flags };
  });
}

/** Starts the replay of the only recording and brings up its bar. */
async function watch(): Promise<void> {
  await Promise.all([
    // Without the bar there is no way back, so the page tells for a while how to get it.
    page.waitForSelector('#deploymentCue.visible strong:text-is("点击地图显示回放控制")'),
    page.locator('.history-row').getByRole('button', { name: '回看', exact: true }).click(),
  ]);
  await expect.poll(() => page.evaluate(() => document.body.classList.contains('replay-mode'))).toBe(true);
  expect(await page.isVisible('#replayControls')).toBe(false);
  await page.mouse.click(640, 250);
  await page.waitForSelector('#replayControls:not([hidden])');
  for (const shown of [false, true]) {
    await page.press('#map', 'Enter');
    expect(await page.isVisible('#replayControls')).toBe(shown);
  }
}

/** Pulls the slider to its end, where the battle must stand as it was left. */
async function expectEnd(fought: Awaited<ReturnType<typeof shownBattle>>): Promise<void> {
  await seek(999);
  await expect.poll(() => page.innerText('#replayPlay')).toBe('播放');
  expect(await shownBattle()).toEqual(fought);
}

/** Moves the slider and answers the ms until the battle of that time is shown. */
function seek(time: number): Promise<number> {
  const move = async ({ time, longest }: { time: number; longest: number }) => {
    const slider = document.querySelector<HTMLInputElement>('#replaySeek');
    if (!slider) throw new Error('There is no slider');
    const begin = performance.now();
    slider.value = String(time);
    const wanted = Number(slider.value);
    slider.dispatchEvent(new Event('input'));
    slider.dispatchEvent(new Event('change'));
    while (Math.abs((orvaneRiVoDesign?.getState().elapsed ?? 0) - wanted) > 0.3) {
      if (performance.now() - begin > longest) throw new Error(`The replay doesn't get to ${wanted}`);
      await new Promise((resolve) => setTimeout(resolve, 5));
    }
    return performance.now() - begin;
  };
  return page.evaluate(move, { time, longest: LONGEST_WAIT });
}

async function savedFile(save: () => Promise<void>): Promise<string> {
  const download = page.waitForEvent('download');
  await save();
  return (await download).path();
}

/** The colors in which the library says the next two things. */
function nextStatusColors(): Promise<string[]> {
  return page.evaluate(async () => {
    const line = document.querySelector('#historyStatus') as Element;
    const colors: string[] = [];
    while (colors.length < 2) {
      await new Promise((said) => new MutationObserver(said).observe(line, { childList: true }));
      colors.push(getComputedStyle(line).color);
    }
    return colors;
  });
}

function importFile(buffer: Buffer): Promise<void> {
  return page.setInputFiles('#battleFile', { name: 'battle.json', mimeType: 'application/json', buffer });
}
