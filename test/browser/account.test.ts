/*
 * Walks a player's account through its life in real browser pages: registering, earning, buying,
 * linking a second device, surviving a broken record, and living inside an app. The tests share
 * one served game but open pages of their own. Steps go through the dialog's buttons or through
 * functions evaluated in the page, and results are read back from its texts, storage and account.
 * Buttons that change the login reload the page, so those clicks go through reloadBy, and the
 * dialog has to be opened again afterwards.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { openDialogs } from './battlePage';
import { openPage } from './chromium';
import { servedGame } from './servedGame';

const game = servedGame();

/**
 * The port is read when a test calls this, not while the file loads.
 */
const address = (name = '127.0.0.1') => `http://${name}:${game.port}/offline/game/`;

/** Presses a button of the account dialog that loads the page anew, and waits for the new one. */
async function reloadBy(page: Page, button: string) {
  // The wait for the load starts together with the click. Started after it, a quick reload could
  // be over before anybody listens, and the wait would run into its timeout.
  await Promise.all([page.waitForEvent('load'), page.click(`#accountDialog >> text="${button}"`)]);
}

async function openAccount(page: Page) {
  // The result is dropped with void, so nothing has to be sent back from the page. The row of the
  // dialog is what tells that it is ready.
  await page.evaluate(() => void window.OrvaneRiVoPersonal.accountPanel());
  await page.waitForSelector('.account-row');
}

/** A login loads the page anew, whatever is being asked at that moment. */
const isReal = (trouble: string) => !trouble.endsWith('net::ERR_ABORTED');

/**
 * Answers an assertion that rereads the status until it fits or time runs out, so callers must
 * await it.
 */
const said = (page: Page) => expect.poll(() => page.textContent('.account-status'));

const account = (page: Page) =>
  page.evaluate(() => {
    // Picks plain values, because what leaves the page is serialised and the account object also
    // carries methods.
    const { balance, unlocks, career } = window.OrvaneRiVoPersonal.getAccount();
    return { balance, unlocks, battles: career.battles };
  });

test('a player registers, earns, buys, watches a video and goes on with another device', async () => {
  const { page, troubles } = await openPage(game.browser, `${address()}?account#top`);
  await page.waitForSelector('.account-row');
  // The wish to see the account is granted once; the rest of the address stays.
  expect(page.url()).toMatch(/\/offline\/game\/\?(?!.*account).*#top$/);
  expect(await page.textContent('.account-summary')).toBe('当前使用本机记录');
  await page.fill('[aria-label="账号名"]', '阿明');
  await page.fill('[aria-label="密码（可留空）"]', '秘密');
  await reloadBy(page, '新增账号');
  await expect.poll(() => openDialogs(page)).toEqual(['launchDialog']);

  await page.evaluate(() => {
    const player = window.OrvaneRiVoPersonal.getAccount();
    const losses = { infantry: 10, vehicles: 0 };
    // Three victories in three different rooms, each opened with a token and settled with it. They
    // are the 3 battles that the second device has to see later.
    for (const room of ['a', 'b', 'c']) {
      const token = player.beginMatch(room, true, 'world') || '';
      player.settle(token, { outcome: 'victory', elapsed: 300, ownLosses: losses, enemyLosses: losses });
    }
    player.buy('personalPaint');
  });
  await openAccount(page);
  expect(await page.textContent('.account-who')).toMatch(/^账号 [0-9a-f-]{36} · 阿明 · 自定义解锁券 0$/);
  expect(await page.textContent('#accountDialog details')).toMatch(/ 一致 \+100 金币 · 段位 列兵/);
  await page.click('text="关联另一台设备"');
  await said(page).toContain('两分钟内有效');

  // Another host name is another origin with its own localStorage, so whatever this page knows of
  // the player has to come through the service.
  const { page: second, troubles: secondTroubles } = await openPage(
    game.browser,
    address('second.localhost'),
  );
  await openAccount(second);
  // The code is the status text up to its first space. It is read only after the poll above has
  // seen the message that carries it.
  const code = (await page.textContent('.account-status'))?.split(' ')[0] ?? '';
  await second.fill('[aria-label="本人另一台设备的关联码"]', code);
  await reloadBy(second, '登录已有账号');
  expect(await account(second)).toEqual({ balance: 0, unlocks: { personalPaint: true }, battles: 3 });
  await expect.poll(() => second.inputValue('#playerName')).toBe('阿明');

  await openAccount(second);
  await reloadBy(second, '返回本机旧记录');
  // The device's own record has stayed apart from the account: neither the 3 battles nor the paint
  // have leaked into it.
  expect(await account(second)).toEqual({ balance: 0, unlocks: {}, battles: 0 });
  // Browsers may hold back video and timers in a page that is not in front.
  await page.bringToFront();
  await page.click('text="观看广告领取奖励"');
  // Matches from 2 to 19 seconds, so the poll goes on while the text still says 0 or 1: the count
  // has to be seen moving.
  await said(page).toMatch(/^已观看 ([2-9]|1\d) \/ 15 秒$/);
  expect([...troubles, ...secondTroubles].filter(isReal)).toEqual([]);

  // The device knows his name before the platform has answered: friends may see it at once.
  await page.route('**/api/lobby/session', () => {});
  await page.reload();
  // Read once and without a poll, as the session request above is left unanswered for good.
  expect(await page.inputValue('#playerName')).toBe('阿明');
});

test('a lost account keeps nobody out of the game', async () => {
  const { page } = await openPage(game.browser, address(), () => {
    const id = '12345678-1234-1234-1234-123456789abc';
    // The flag outlives a reload of the tab, so the broken record is planted once and not put back
    // over what the game has made of it.
    if (sessionStorage.begun) return;
    sessionStorage.begun = true;
    localStorage.setItem('orv.account.active', id);
    // The text breaks off inside a key, so parsing it as JSON throws.
    localStorage.setItem(`orv.account.${id}`, '{"revision": 3, "da');
  });
  await page.waitForSelector('.account-row');
  await page.click('#accountDialog >> text="关闭"');
  await page.click('#launchStart');
  expect(await page.evaluate(() => orvaneRiVoDesign?.getPhase())).toBe('targeting');
});

test('an app brings the login along, keeps the account itself, and pays for adverts', async () => {
  const { page, troubles } = await openPage(game.browser, `${address()}?account`, () => {
    const kept = (key: string) => `app:${key}`;
    globalThis.OrvaneAndroid = {
      // One call for both directions: a text is stored first, null only reads, and either way the
      // stored text is the answer.
      accountRecord(key, text) {
        if (text !== null) sessionStorage.setItem(kept(key), text);
        return sessionStorage.getItem(kept(key));
      },
      consumeAccount() {
        // The login is handed over once. It leads to a reload, and a second handover would
        // register again on the new page.
        if (sessionStorage.consumed) return null;
        sessionStorage.consumed = true;
        return JSON.stringify({ action: 'register', name: '小红', password: '' });
      },
      replaceName: (name, previous) => sessionStorage.setItem('names', `${previous}>${name}`),
    };
    globalThis.OrvRewardedAds = {
      show: async (unit, claim) => sessionStorage.setItem('advert', `${unit}:${claim}`),
    };
  });
  // Waits for the second load: a page that was merely navigated to does not count, even if it
  // already has an account id.
  await page.waitForFunction(() => {
    const [{ type }] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
    return type === 'reload' && window.OrvaneRiVoPersonal?.accountId();
  });
  expect(await page.evaluate(() => [sessionStorage.names, Object.keys(localStorage).join()])).toEqual([
    '>小红',
    expect.not.stringContaining('orv.account.'),
  ]);

  // The local service has no adverts to offer.
  await page.route('**/api/lobby/account', async (route) => {
    const { action } = route.request().postDataJSON();
    // A claim never reaches the service. Its unit and id come back below as "unit:7", which shows
    // that the page passes both on to the app.
    if (action === 'adClaim') return route.fulfill({ json: { unit: 'unit', id: 7 } });
    // Other actions get their real answer, with the advert channel switched on in it.
    const response = await route.fetch();
    const answer = await response.json();
    if (answer.access) answer.access.policy.admob = true;
    return route.fulfill({ response, json: { ...answer, channels: { admob: true } } });
  });
  await openAccount(page);
  await page.click('text="观看激励视频"');
  await said(page).toBe('等待广告平台核验，请稍后读取平台进度');
  expect(await page.evaluate(() => sessionStorage.advert)).toBe('unit:7');

  await page.click('#accountDialog >> text="关闭"');
  await expect.poll(() => openDialogs(page)).toEqual(['launchDialog']);
  expect(troubles.filter(isReal)).toEqual([]);
});
