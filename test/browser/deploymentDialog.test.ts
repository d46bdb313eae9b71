/*
 * Drives the dialog in which a player makes his choices before a battle, by real clicks and keys.
 * The hook before each test sets `page` and `troubles` anew and opens the dialog, so the tests
 * start from the same place and share nothing but these two variables. They compare what the
 * buttons and fields show with what the browser has stored and what the game itself reports.
 */
import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { battlePages } from './battlePage';
import { middleOf } from './fingers';

const SELECTIONS = 'orvane-deployment-selections-v1';

const openBattlePage = battlePages();
let page: Page;
let troubles: string[];

// The assignment needs its parentheses, since a line that starts with a brace would be read as a
// block.
beforeEach(async () => {
  ({ page, troubles } = await openBattlePage());
  await page.click('#launchDeployment');
});

test('what the player chooses is fought, and is chosen again the next time', async () => {
  await page.click('[data-faction="india"]');
  await page.click('[data-map="snow"]');
  await page.click('[data-deploy-count="3"]');
  await page.click('[data-persona="疯子"]');
  await page.click('[data-force-kind="rocket"][data-force-value="2"]');
  await page.click('[data-era-side="ownEra"][data-era-choice="2030"]');
  await page.click('#deployButton');
  const state = await page.evaluate(() => orvaneRiVoDesign?.getState());
  expect(state).toMatchObject({ faction: 'india', mapId: 'snow', opponentPersona: '疯子' });

  // The reload drops all that the page held in memory, so whatever is chosen afterwards has come
  // out of storage.
  await page.reload();
  await page.click('#launchDeployment');
  const chosen = await page.$$eval(
    '#deploymentDialog [aria-checked="true"], #deploymentDialog [aria-pressed="true"]',
    (buttons) => buttons.map((button) => (button.querySelector('strong') ?? button).textContent),
  );
  // The list is in the order of the document, not of the clicks. The paint, the 6, the 30%, the 5次
  // and one of the two eras were not touched above, so they show what stands there without a
  // choice.
  expect(chosen).toEqual(['印度', '雪原', '原装', '疯子', '3', '6', '2', '30%', '5次', '跨时代', '跨时代']);
  expect(troubles).toEqual([]);
});

test('the arrow keys walk around the maps', async () => {
  await page.focus('[data-map="random"]');
  const maps: (string | undefined)[] = [];
  // From the random map at the start of the row, left wraps to the last one, warzone, and right
  // wraps back. The next step right is oasis, and End and Home jump to the two ends.
  for (const key of ['ArrowLeft', 'ArrowRight', 'ArrowRight', 'End', 'Home']) {
    await page.keyboard.press(key);
    maps.push(
      await page.$eval('#mapChoices [aria-checked="true"]', (button) => (button as HTMLElement).dataset.map),
    );
  }
  expect(maps).toEqual(['warzone', 'random', 'oasis', 'warzone', 'random']);
  const stored = await page.evaluate((key) => localStorage.getItem(key), SELECTIONS);
  // Only what was touched is stored. A missing entry becomes an empty text, which JSON.parse
  // refuses, so the test fails then too.
  expect(JSON.parse(stored ?? '')).toEqual({ mapId: 'random' });
  expect(troubles).toEqual([]);
});

test('a name has twelve characters at most, and an empty one is replaced', async () => {
  // The first letter takes two UTF-16 units but counts as one character. Of the fourteen
  // characters typed, twelve stay: the letter, the ten numerals and 甲.
  await page.fill('#playerName', '𝔸一二三四五六七八九十甲乙丙');
  expect(await page.inputValue('#playerName')).toBe('𝔸一二三四五六七八九十甲');
  await page.fill('#playerName', '');
  // The replacement goes into the setup at once, while the field stays empty under the player's
  // hands. Only opening the dialog again writes it there.
  expect(await page.evaluate(() => orvaneRiVoDesign?.getPresentation().setup?.name)).toBe('Orvane厉害哦');
  expect(await page.inputValue('#playerName')).toBe('');
  await page.click('#closeDeployment');
  await page.click('#launchDeployment');
  expect(await page.inputValue('#playerName')).toBe('Orvane厉害哦');
  expect(troubles).toEqual([]);
});

test('a faction of one’s own loses its padlock when it is bought', async () => {
  const account = JSON.stringify({ version: 4, launchReset: true, balance: 100 });
  await page.evaluate((text) => localStorage.setItem('orv-tactical-points-v1', text), account);
  await page.reload();
  await page.click('#launchDeployment');
  const badge = page.locator('[data-personal="faction"] .faction-badge');
  // The badge is compared with its own earlier content, so the test needs no knowledge of how a
  // padlock is drawn.
  const padlock = await badge.innerHTML();
  await page.click('[data-personal="faction"]');
  await page.click('#personalEditor .editor-lock');
  await page.click('#personalEditor [title="关闭"]');
  expect(await badge.innerHTML()).not.toBe(padlock);
  expect(troubles).toEqual([]);
});

test.each([
  [641, 720],
  [700, 480],
  [1024, 480],
])('a window of %i × %i pixels shows whole names, from the first choice on', async (width, height) => {
  // The dialog is closed while the window changes, so that it opens and takes its focus at the new
  // size.
  await page.click('#closeDeployment');
  await page.setViewportSize({ width, height });
  await page.click('#launchDeployment');
  // This waits until the button is seen and has the focus. Its middle must lie inside the window
  // without the body having scrolled to it.
  const start = await middleOf(page, '#deployButton:focus');
  expect(start.y).toBeLessThan(height);
  expect(await page.$eval('.deployment-body', ({ scrollTop }) => scrollTop)).toBe(0);
  const names = '#deploymentRankLabel span, #difficultyChoices button, #paintChoices button';
  const broken = await page.$$eval(names, (places) => {
    const text = document.createRange();
    return places.flatMap((place) => {
      text.selectNodeContents(place);
      const { width, height } = text.getBoundingClientRect();
      // The range measures the text itself, which may be wider than the element that holds it. One
      // pixel is left for rounding, and more than 50 pixels of height counts as a broken name.
      return width > place.clientWidth + 1 || height > 50 ? [place.textContent] : [];
    });
  });
  expect(broken).toEqual([]);
});
