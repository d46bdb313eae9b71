/*
 * Fights two solo battles to the end through the page's own controls, one won and one lost. Both
 * go through `startBattle`, which fills in the deployment dialog and taps the first goals, and
 * `fastForwardToResult`, which jumps ahead until the result dialog is open. The state of the game
 * is read just to wait and to check. In between, the second battle loses its page and must be
 * found again by a new one.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { battlePages, FILE_ADDRESS, openDialogs, phase, tapMap } from './battlePage';

const openBattlePage = battlePages();
test('a battle is fought and won with the mouse alone, and the next one is a click away', async () => {
  const { page, troubles } = await openBattlePage();
  await startBattle(page, { ownEra: '2030', enemyEra: '1970', persona: '小可爱', regiments: 3 });
  expect(await page.textContent('#deploymentCue strong')).toBe('开战 Kardel');

  await page.click('#commands [data-command="rush"]');
  await tapMap(page, 0.88, 0.55);
  expect(await page.textContent('#taskName')).toMatch(/^冲击 /);
  await fastForwardToResult(page);

  expect(await page.textContent('#resultTitle')).toBe('胜利了');
  expect(await page.textContent('#resultSummary')).toMatch(/^用时 \d\d:\d\d · .*战功分 \d+ · 经验分 \d+$/);
  expect(await page.locator('#resultStats .result-team').count()).toBe(2);
  await page.click('#rematch');
  await expect.poll(() => phase(page)).toBe('targeting');
  expect(await openDialogs(page)).toEqual([]);
  expect(troubles).toEqual([]);
});

test('a battle that is left in the middle by closing the page is found again and fought to its end', async () => {
  const { page: first, troubles } = await openBattlePage();
  await startBattle(first, { ownEra: '1970', enemyEra: '2030', persona: '疯子', regiments: 1 });
  await first.click('#demoButton');
  await first.click('#advance30');
  // With `runBeforeUnload` the call of `close` doesn't wait until the page is gone. Its `close`
  // event tells that, and is listened for beforehand so that it can't be missed.
  const closed = first.waitForEvent('close');
  await first.close({ runBeforeUnload: true });
  await closed;

  // A page of the same context shares the browser's storage with the closed one. Its errors go to
  // the same list, so the last check covers both pages.
  const page = await first.context().newPage();
  page.on('pageerror', (error) => troubles.push(error.message));
  await page.goto(FILE_ADDRESS);
  await page.click('#launchDeployment');
  await page.click('#resumeSolo');
  await expect.poll(() => phase(page)).toBe('running');
  // A battle begun anew would stand near 0 here.
  expect(await page.evaluate(() => orvaneRiVoDesign?.getState().elapsed)).toBeGreaterThanOrEqual(30);
  await fastForwardToResult(page);

  expect(await page.textContent('#resultTitle')).toBe('再接再厉');
  await page.click('#restartMatch');
  expect(await openDialogs(page)).toEqual(['deploymentDialog']);
  await expect.poll(() => page.isVisible('#resumeSolo')).toBe(false);
  expect(troubles).toEqual([]);
});

interface Choices {
  ownEra: string;
  enemyEra: string;
  persona: string;
  regiments: number;
}

/** The two sides begin sixty years apart, so that the battle is short and its end certain. */
async function startBattle(page: Page, { ownEra, enemyEra, persona, regiments }: Choices): Promise<void> {
  await page.click('#launchDeployment');
  // The same era can be chosen for either side, so the button is sought within its labelled group.
  // `:text-is` wants the whole text: "1" doesn't find "10".
  const choose = (group: string, choice: string) =>
    page.click(`#deploymentDialog [aria-label="${group}"] button:text-is("${choice}")`);
  await choose('我军起始', ownEra);
  await choose('敌军起始', enemyEra);
  await choose('教官', persona);
  await choose('开局兵团数量', `${regiments}`);
  await page.click('#deployButton');
  await expect.poll(() => phase(page)).toBe('targeting');
  // One tap for each regiment, a little further down each time: three of them go to 0.45, 0.53 and
  // 0.61 of the height.
  for (let i = 0; i < regiments; i++) await tapMap(page, 0.6, 0.45 + i * 0.08);
  await expect.poll(() => phase(page)).toBe('running');
}

async function fastForwardToResult(page: Page): Promise<void> {
  // The panel may be open already, as after the demo button was used before, so the button is
  // clicked only while it is hidden.
  if (!(await page.isVisible('#demoPanel'))) await page.click('#demoButton');
  const isOver = () => page.evaluate(() => Boolean(orvaneRiVoDesign?.getState().result));
  // Asks before each jump, so that none follows a result already there. If eight jumps don't bring
  // one, the wait below fails the test.
  for (let i = 0; i < 8 && !(await isOver()); i++) await page.click('#advance100');
  await page.waitForSelector('#resultDialog[open]');
}
