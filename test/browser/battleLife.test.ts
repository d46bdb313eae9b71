/*
 * Follows battles from their start through pause, surrender, hosting, reloads and a change of tab
 * to their end. Before each test a new page is put into the shared variables, and the helpers at
 * the end read it from there, so a test that opens another page must assign it to them too. The
 * helpers compare the battle's own seconds with the wall clock: a battle may fall behind it, but
 * must not run ahead. Most tests end by checking that the page reported no troubles.
 */
import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { battlePages, openDialogs, phase, startBattle } from './battlePage';
import { openPage } from './chromium';
import { servedGame } from './servedGame';

const openBattlePage = battlePages();
/**
 * Only the test of the rooms needs the served game; the others open the battle page from its file.
 */
const game = servedGame();
let page: Page;
let troubles: string[];

beforeEach(async () => {
  // The parentheses are needed: a statement that begins with a brace would be read as a block.
  ({ page, troubles } = await openBattlePage());
});

test('a battle starts with one click, steps with the clock on the wall, and stands still while it is paused', async () => {
  expect(await openDialogs(page)).toEqual(['launchDialog']);
  await startBattle(page);
  expect(await openDialogs(page)).toEqual([]);
  // A busy machine may lose time in between, but never gains any.
  const begin = await clocks();
  // The lower bound is loose for slow machines: 0.2 battle seconds in half a second make a pace of
  // 0.4, which is enough. The upper bound follows for the whole stretch since begin.
  await expect.poll(pace).toBeGreaterThan(1 / 3);
  expectNoHurry(begin, await clocks());
  await page.click('#pauseButton');
  const paused = await elapsed();
  await page.mouse.move(1100, 30);
  // What a tap has brought up fades for a while.
  await expect.poll(() => page.evaluate(writes)).toEqual([]);
  // Exactly equal, although at least a second of watching has passed since the first reading.
  expect(await elapsed()).toBe(paused);
  expect(troubles).toEqual([]);
});

test('shots leave the guns where they are drawn', async () => {
  // This function is sent to the page and runs there, so it can use the page's globals but nothing
  // from this file.
  const barrel = () =>
    window.OrvaneRiVoProjectiles.weaponMount({ x: 0, y: 0, type: 'artillery' }, 'shell').length;
  expect(await page.evaluate(barrel)).toBe(34);
});

test('Escape leads from the choices back to the launch dialog, and not out of it', async () => {
  await page.click('#launchDeployment');
  expect(await openDialogs(page)).toEqual(['deploymentDialog']);
  // The first press leaves the deployment dialog, the other two must not close the launch dialog.
  for (let i = 0; i < 3; i++) {
    await page.keyboard.press('Escape');
    expect(await openDialogs(page)).toEqual(['launchDialog']);
  }
  expect(troubles).toEqual([]);
});

test('a battle that its player does not want to give up after all goes on as it was', async () => {
  await startBattle(page);
  await page.click('#newGame');
  // The question alone already pauses the battle, and closing it without an answer has to lift
  // that pause.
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
  // True only if all of these buttons are disabled, so the later wait for false is met as soon as
  // one of them can be pressed again.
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
  // Gives the panel a command to mark, which is looked for again after the reload.
  await page.click('[data-command="reinforce"]');
  await expect.poll(elapsed).toBeGreaterThan(1);
  await expectRecordings(1);
  // The battle runs on until the page is gone, so the next page may be ahead of this reading but
  // not behind it.
  const left = await clocks();
  // Has to be in place before the reload, since it acts on the event that the reload fires.
  await page.evaluate(storeNothingWhileLeaving);
  await page.reload();
  // It is the first thing that the next start offers.
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('launchResume');
  await page.keyboard.press('Enter');
  await expect.poll(() => phase(page)).toBe('running');
  expect(await openDialogs(page)).toEqual([]);
  // The panel marks what was commanded last, and nothing else.
  expect(await page.locator('[data-command][aria-pressed="true"]').count()).toBe(1);
  // Not a moment is lost, and none is made up for.
  const back = await clocks();
  expect(back.battle).toBeGreaterThanOrEqual(left.battle);
  expectNoHurry(left, back);
  // The new page records it anew.
  await expectRecordings(2);

  await page.click('#surrenderGame');
  await page.click('#confirmMatchAction');
  // The reload must not come before the result is there, as it is the result that withdraws the
  // offer to resume.
  await page.waitForSelector('#resultDialog[open]');
  await page.reload();
  await page.click('#launchDeployment');
  expect(await page.isVisible('#resumeSolo')).toBe(false);
  expect(troubles).toEqual([]);
});

test('a battle that is open in two tabs goes on in the one where its player took it up last', async () => {
  await startBattle(page);
  // A tab of the same context shares the storage, and with it the stored battle.
  const tab = await page.context().newPage();
  await tab.goto(page.url());
  // The battle goes to the new tab and back again. On the way back the first page already shows
  // its deployment dialog, so it resumes with a different button.
  for (const [older, newer, resume] of [
    [page, tab, '#launchResume'],
    [tab, page, '#resumeSolo'],
  ] as const) {
    await newer.click(resume);
    await expect.poll(() => phase(newer)).toBe('running');
    await expect.poll(() => openDialogs(older)).toEqual(['deploymentDialog']);
  }
  expect(troubles).toEqual([]);
});

test('a drill of one’s own room waits there after a reload, takes orders without a service, and is gone after its end', async () => {
  const address = `http://127.0.0.1:${game.port}/offline/game/`;
  // Replaces the page from beforeEach, so that elapsed and the other helpers look at this one.
  ({ page, troubles } = await openPage(game.browser, address));
  const home = '.home-room-slot';
  const enterRooms = async () => {
    await page.click('#launchDeployment');
    await page.click('#worldBattleButton');
    await page.waitForSelector(`${home} [data-start]`);
  };
  await enterRooms();
  await page.click(`${home} [data-slot="3"]`);
  // The seat has to be confirmed on the right side before the start is pressed.
  await page.waitForSelector(`${home} .right-team .mine`);
  await page.click(`${home} [data-start]`);
  await expect.poll(elapsed).toBeGreaterThan(0.5);
  let left = await elapsed();

  // The query changes the mode but not the origin, so the battle stored by the served page can be
  // found here.
  await page.goto(`${address}?platformMode=offline`);
  await page.click('#launchResume');
  await page.click('#countButtons [data-count="2"]');
  const regiments = () => page.evaluate(() => orvaneRiVoDesign?.getState().formations.length);
  await expect.poll(regiments).toBe(2);
  expect(await elapsed()).toBeGreaterThanOrEqual(left);
  // Measured anew, so that the return to the room must also keep what was fought offline, as must
  // the two regiments.
  left = await elapsed();

  await page.goto(address);
  await enterRooms();
  await page.click(`${home} [data-battle]`);
  await expect.poll(() => openDialogs(page)).toEqual([]);
  expect(await regiments()).toBe(2);
  expect(await elapsed()).toBeGreaterThanOrEqual(left);
  await page.click('#surrenderGame');
  await page.click('#confirmMatchAction');
  await page.click('#restartMatch');
  await page.click('#worldBattleButton');
  await expect.poll(() => page.innerText(`${home} .room-state`)).toBe('等待中');
  expect(troubles).toEqual([]);
});

/** A look into the library also stores what was recorded so far. */
async function expectRecordings(count: number): Promise<void> {
  await page.click('#battleHistory');
  // The title is polled because the count may arrive after the dialog. Escape then clears the way
  // for the next click.
  await expect.poll(() => page.innerText('#historyTitle')).toBe(`本地回看 · ${count} 局`);
  await page.keyboard.press('Escape');
}

/** As Safari does. */
function storeNothingWhileLeaving(): void {
  // Up to beforeunload the database works as usual. The replaced method goes with the page, so the
  // next one can store again.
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
      // A changed text is a node without an id of its own, so its parent stands for it.
      const element = target instanceof Element ? target : target.parentElement;
      if (element && element.id !== 'cpuValue' && element.id !== 'fpsValue') {
        // Attribute changes end with the attribute's name, changes of text or children with
        // "null". Repeated ones count once.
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

/** Seconds of the battle and of the clock on the wall, read at the same moment. */
interface Clocks {
  battle: number;
  wall: number;
}

function clocks(): Promise<Clocks> {
  // Both are read in a single call, so no round trip to the browser comes between them. Without a
  // battle its seconds are 0.
  return page.evaluate(() => ({
    battle: orvaneRiVoDesign?.getState().elapsed ?? 0,
    wall: Date.now() / 1000,
  }));
}

/** Battle seconds in one of the wall, over half a second. */
async function pace(): Promise<number> {
  // Divides by the time that was measured, not by 0.5, as the calls themselves take time: 0.45
  // battle seconds in 0.6 of the wall are 0.75.
  const before = await clocks();
  await page.waitForTimeout(500);
  const after = await clocks();
  return (after.battle - before.battle) / (after.wall - before.wall);
}

/**
 * With 3 seconds on the wall the battle may gain anything below 3.2. Falling behind is no failure
 * here.
 */
function expectNoHurry(before: Clocks, after: Clocks): void {
  // What was left of a frame comes with the next one.
  expect(after.battle - before.battle).toBeLessThan(after.wall - before.wall + 0.2);
}

async function elapsed(): Promise<number> {
  return (await clocks()).battle;
}

function isPaused(): Promise<boolean | undefined> {
  return page.evaluate(() => orvaneRiVoDesign?.getView().paused);
}
