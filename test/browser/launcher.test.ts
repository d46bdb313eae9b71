/*
 * Follows a player between the launcher, the game's menus and the rooms, and checks that his
 * account, his choices and a running battle survive each change of page. Some tests use pages from
 * the server. Others open the game from a file and put a small imitation of the Android app in its
 * place before the page's own scripts run. Most steps wait for the list of open dialogs, since
 * that tells where the player has arrived. Storage matters throughout: what one page leaves behind
 * is what the next one has to find.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { FILE_ADDRESS, openDialogs, startBattle } from './battlePage';
import { openPage } from './chromium';
import { fingersOn } from './fingers';
import { servedGame } from './servedGame';

const PHONE = { viewport: { width: 844, height: 390 }, hasTouch: true, isMobile: true };

const game = servedGame();

/**
 * Whoever leaves the rooms at once calls the page back while it brings his own in step with his choices. It then speaks of
 * that room as it was, is told so, and asks again.
 */
const isHasty = (trouble: string) => / 409 .*\/settings$/.test(trouble);
const isReal = (trouble: string) => !trouble.endsWith('net::ERR_ABORTED') && !isHasty(trouble);
/**
 * The check is returned unfinished: the caller adds the expected list and awaits the whole. It is
 * then repeated until it fits or the time is up.
 */
const dialogs = (page: Page) => expect.poll(() => openDialogs(page));
/**
 * Runs inside the page, so it may use nothing from this file. The type is "reload" if the page
 * loaded itself anew, and "navigate" if a link or an address led to it.
 */
const navigation = () => (performance.getEntriesByType('navigation')[0] as PerformanceNavigationTiming).type;
const chosen = (page: Page) =>
  page.evaluate(() => ({
    map: document.querySelector<HTMLElement>('#mapChoices [aria-checked="true"]')?.dataset.map,
    name: document.querySelector<HTMLInputElement>('#playerName')?.value,
    account: window.OrvaneRiVoPersonal.accountId() !== '',
  }));

/** Makes one in the launcher, and plays with it. */
async function beginAccount(page: Page, name: string): Promise<void> {
  await page.click('#addAccount');
  await page.fill('#accountDialog [type="text"]', name);
  await page.fill('#accountDialog [type="password"]', '秘密');
  // Several elements may carry this text. Playwright would press the first, and nth=-1 takes the
  // last.
  await page.click('text="新增账号" >> nth=-1');
  // The launcher may lack this object, so the question mark lets the wait go on until a page with
  // a logged-in account stands there.
  await page.waitForFunction(() => window.OrvaneRiVoPersonal?.accountId());
  // The login loads the page anew.
  await dialogs(page).toEqual(['launchDialog']);
}

test.each(['127.0.0.1', 'second.localhost'])(
  'under %s a player goes from the launcher into the game and back, and finds all again',
  async (name) => {
    const { page, troubles } = await openPage(game.browser, `http://${name}:${game.port}/`);
    // Six characters give "127.0." and "second", so the two runs make different accounts on their
    // server.
    await beginAccount(page, name.slice(0, 6));
    await page.click('#launchDeployment');
    await page.click('#mapChoices [data-map="dunes"]');
    await page.click('#closeDeployment');
    await page.click('#launchWorldBattle');
    await dialogs(page).toEqual(['gameLobbyDialog']);
    await page.keyboard.press('Escape');
    await page.click('#closeDeployment');
    await page.click('#returnPlatform');

    // Here the browser forgets what it has stored, which the server has too.
    await page.waitForURL('**/platform/');
    // One run empties the storage and must get everything back from the server. The other keeps
    // it, so both ways are covered.
    if (name === '127.0.0.1') await page.evaluate(() => localStorage.clear());
    await page.close();
    // The new page belongs to the same browser profile, so cookies are still there, and so is the
    // storage that was not cleared. `troubles` listens to the first page only.
    const again = await page.context().newPage();
    await again.goto(`http://${name}:${game.port}/`);
    await expect.poll(() => again.inputValue('#accounts select')).toBe(name.slice(0, 6));
    await again.click('#start');
    await again.waitForSelector('#launchDialog[open]');
    // The login loads the page anew: a battle that was begun before would be lost.
    expect(await again.evaluate(navigation)).toBe('reload');
    await again.click('#launchDeployment');
    // The service brings the account's name.
    const expected = { map: 'dunes', name: name.slice(0, 6), account: true };
    await expect.poll(() => chosen(again)).toEqual(expected);
    expect(troubles.filter(isReal)).toEqual([]);
  },
);

test('whoever goes back from his account to the record of his device finds it again at the next start', async () => {
  const { page } = await openPage(game.browser, `http://127.0.0.1:${game.port}/`);
  await beginAccount(page, '阿明');
  await page.evaluate(() => void window.OrvaneRiVoPersonal.accountPanel());
  // The wait for the load is set up together with the click. Begun after it, it could miss a page
  // that loads quickly.
  await Promise.all([page.waitForEvent('load'), page.click('text="返回本机旧记录"')]);
  await dialogs(page).toEqual(['launchDialog']);
  const start = async (chosen: string) => {
    await page.click('#returnPlatform');
    // The options of a closed list do not count as visible, so it is enough that the account's
    // entry is in the document.
    await page.waitForSelector('#accounts option >> text="阿明"', { state: 'attached' });
    // An empty text leaves the launcher's own preselection, which is what the first and the last
    // start are about.
    if (chosen) await page.selectOption('#accounts select', chosen);
    await page.click('#start');
    await dialogs(page).toEqual(['launchDialog']);
    return page.evaluate(() => window.OrvaneRiVoPersonal.accountId() !== '');
  };
  // The three starts run one after the other. The first keeps to the record of the device, the
  // second chooses the account, and the third finds it chosen without any help.
  expect([await start(''), await start('阿明'), await start('')]).toEqual([false, true, true]);
});

test('a finger pushes the menus aside, from the launch dialog to the rooms and back', async () => {
  const address = `http://127.0.0.1:${game.port}/game/?mode=online`;
  const { page } = await openPage(game.browser, address, undefined, PHONE);
  const fingers = await fingersOn(page);
  // The way is laid evenly around x = 420: 300 leads from 270 to 570, and -300 back from 570 to
  // 270. To the left goes deeper into the menus, to the right back. The five pixels downwards make
  // it slightly slanted, like a real finger.
  const push = (way: number) => fingers.swipe({ x: 420 - way / 2, y: 200 }, { x: 420 + way / 2, y: 205 });
  await dialogs(page).toEqual(['launchDialog']);
  // There is nothing before the launch dialog, so this push must change nothing: a single one to
  // the left then reaches the next dialog.
  await push(300);
  await push(-300);
  await dialogs(page).toEqual(['deploymentDialog']);
  await push(-300);
  await dialogs(page).toEqual(['gameLobbyDialog']);
  await push(300);
  await dialogs(page).toEqual(['deploymentDialog']);
  await push(300);
  await dialogs(page).toEqual(['launchDialog']);
});

test('the launch dialog waits for its film, and for the account dialog that was quicker', async () => {
  const { page } = await openPage(
    game.browser,
    `http://127.0.0.1:${game.port}/game/?mode=online&account`,
    () => {
      // This promise neither succeeds nor fails, so the film stays in the state of waiting to
      // begin, and the account dialog is there first.
      HTMLMediaElement.prototype.play = () => new Promise(() => {});
    },
  );
  await page.waitForSelector('.account-row');
  expect(await openDialogs(page)).toEqual(['accountDialog']);
  await page.click('#accountDialog >> text="关闭"');
  await dialogs(page).toEqual(['launchDialog']);
  expect(await page.$('#launchIntro')).toBeNull();
});

test('an app without a network keeps what the player chooses and wishes, and is told when he leaves', async () => {
  const { page, troubles } = await openPage(game.browser, `${FILE_ADDRESS}?platformMode=offline`, () => {
    // Plays the app's store. The objects `kept` and `told` are put on the window as they are, and
    // later changes show there. `interest` is replaced by a new object instead, and is seen only
    // through its function.
    const kept: Record<string, string | null> = {
      'orvane-player-name-v1': '小红',
      'orv-mobile-hand': null,
      'orv-platform-deployment-v1': '',
    };
    const told: string[] = [];
    let interest = { id: 'a', pending: false, downloads: 7, wishes: 3 };
    Object.assign(globalThis, { kept, told });
    globalThis.OrvaneAndroid = {
      // A call without a change only reads. A change is merged key by key, null removes its key,
      // and the answer is the whole store as text.
      preferences(change) {
        // This store drops what is empty.
        for (const [key, text] of Object.entries<string | null>(JSON.parse(change || '{}'))) {
          if (text === null) delete kept[key];
          else kept[key] = text;
        }
        return JSON.stringify(kept);
      },
      interest(change) {
        if (JSON.parse(change || '{}').wish) interest = { ...interest, pending: true };
        return JSON.stringify(interest);
      },
      goOnline: (world) => void told.push(`online ${world}`),
      returnPlatform: () => void told.push('return'),
      exitPlatform: () => void told.push('exit'),
    };
  });
  // What comes back is a copy made at that moment, so the tests ask again whenever they want the
  // present state.
  const host = <Value>(name: string) => page.evaluate((key) => Reflect.get(globalThis, key) as Value, name);
  await dialogs(page).toEqual(['launchDialog']);
  await page.click('#launchDeployment');
  expect(await page.inputValue('#playerName')).toBe('小红');
  await page.click('#mapChoices [data-map="snow"]');
  const selections = async () =>
    (await host<Record<string, string>>('kept'))['orvane-deployment-selections-v1'];
  await expect.poll(selections).toContain('snow');

  await page.click('#deploymentDialog .panel-messages');
  await dialogs(page).toEqual(['offlineWorld']);
  expect(await page.textContent('.orv-offline-counts')).toBe('下载 7 · 期望联机 3 上次同步统计');
  await page.click('[data-orv-interest]');
  const status = () => page.textContent('.orv-offline-status');
  await expect.poll(status).toBe('已记录期望联机，联网后同步');
  expect(await page.isDisabled('[data-orv-interest]')).toBe(true);
  // The imitation only notes the wish to go online and opens nothing, so the player is still on
  // this page and can go back step by step.
  await page.click('text="开启联机"');
  await page.click('.deployment-back');
  await dialogs(page).toEqual(['deploymentDialog']);
  await page.click('#closeDeployment');
  await page.click('#returnPlatform');
  await page.click('#launchExit');
  // The order counts too: first the wish for the rooms, then the return to the launcher, then the
  // exit.
  expect(await host('told')).toEqual(['online true', 'return', 'exit']);
  const left = (await host<Record<string, string>>('kept'))['orv-platform-deployment-v1'];
  expect(JSON.parse(left)).toMatchObject({ name: '小红', mapId: 'snow' });
  expect(troubles).toEqual([]);
});

test('whoever plays alone is led to the rooms by another page, which has all that he has chosen', async () => {
  const address = `http://127.0.0.1:${game.port}/game/?mode=alone&platformMode=offline`;
  const { page } = await openPage(game.browser, address);
  await dialogs(page).toEqual(['launchDialog']);
  await page.click('#launchDeployment');
  await page.click('[data-era-side="ownEra"][data-era-choice="2030"]');
  await page.click('#worldBattleButton');
  await page.waitForURL('**platformMode=online**');
  await dialogs(page).toEqual(['gameLobbyDialog']);
  // The eras are kept nowhere else.
  expect(await page.getAttribute('[data-era-choice="2030"]', 'aria-pressed')).toBe('true');
});

test('a battle that its player keeps goes on while he is among the rooms', async () => {
  const { page } = await openPage(game.browser, `http://127.0.0.1:${game.port}/offline/game/`);
  await startBattle(page);
  await page.click('#newGame');
  await page.click('#hostMatchAction');
  await dialogs(page).toEqual(['gameLobbyDialog']);
  const elapsed = () => page.evaluate(() => orvaneRiVoDesign?.getState().elapsed);
  // The present time is read first, and the battle must come more than one second past it: from
  // 3.2 it has to exceed 4.2. A battle that stood still behind the rooms would fail here.
  await expect.poll(elapsed).toBeGreaterThan(((await elapsed()) ?? 0) + 1);
});

test('a page takes over what the last one has left with the host', async () => {
  const { page } = await openPage(game.browser, `${FILE_ADDRESS}?platformMode=offline`, () => {
    // Stands for the entry that an earlier page has written. Name, map, number and artillery each
    // have to appear in the dialog.
    const left = { name: '小红', mapId: 'dunes', count: 4, artillery: 6 };
    const kept = { 'orv-platform-deployment-v1': JSON.stringify(left) };
    Object.assign(globalThis, { kept });
    globalThis.OrvaneAndroid = {
      preferences: (change) => JSON.stringify(Object.assign(kept, JSON.parse(change || '{}'))),
    };
  });
  await dialogs(page).toEqual(['launchDialog']);
  await page.click('#launchDeployment');
  expect(await chosen(page)).toMatchObject({ map: 'dunes', name: '小红' });
  const pressed = '[data-deploy-count="4"], [data-force-kind="artillery"][data-force-value="6"]';
  // Two entries are expected, so a button that is missing fails the test as well as one that is
  // not pressed.
  expect(await page.locator(pressed).evaluateAll((all) => all.map((one) => one.ariaPressed))).toEqual([
    'true',
    'true',
  ]);
});
