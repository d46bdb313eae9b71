/*
 * Drives the account route through its `answer` method, with two browsers as players. Before each
 * test new tables are opened and `home` registers 阿明, which also logs it in, while `other` starts
 * without an account. `ask` turns success into a record and a refusal into its text, so that one
 * call can be compared with either. The route changes the player objects in place, which is why a
 * test can read `home.account` afterwards.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { type KeptTables, openTables } from '../keptTables';
import type { Player } from '../players';
import { Refusal, type Route } from '../route';
import { createAccountRoute } from './accountRoute';

let tables: KeptTables;
let route: Route;
let home: Player;
let other: Player;

beforeEach(async () => {
  tables = openTables();
  route = createAccountRoute(tables);
  home = { id: 'home', account: null, accounts: [] };
  other = { id: 'other', account: null, accounts: [] };
  await ask(home, { action: 'register', name: '阿明', password: '秘密' });
});

/** The answer, or the text of the refusal. */
async function ask(player: Player, given: object): Promise<Record<string, unknown> | string> {
  const body = Buffer.from(JSON.stringify(given));
  try {
    const answer = await route.answer({
      method: 'POST',
      address: '',
      query: new URLSearchParams(),
      player,
      body,
    });
    return 'json' in answer ? (answer.json as Record<string, unknown>) : '';
  } catch (error) {
    // Only a refusal is an expected outcome; another error has to fail the test.
    if (error instanceof Refusal) return error.message;
    throw error;
  }
}

/**
 * The same text for an unknown name, a wrong password and a missing one.
 */
const WRONG = '账号名或密码不正确';
const select = { action: 'select', name: '阿明' };
const edit = { action: 'edit', previous: '阿明', name: '小红' };

test.each([
  ['with the password', 'other', { ...select, password: '秘密' }, '阿明'],
  ['with full-width letters in the name', 'home', { action: 'register', name: 'ＭＩＮＧ' }, 'ＭＩＮＧ'],
  ['with a wrong password', 'other', { ...select, password: '秘' }, WRONG],
  ['without the password', 'other', select, WRONG],
  ['by a name nobody has', 'other', { ...select, name: '无名' }, WRONG],
  ['as remembered, where it has logged in before', 'home', { ...select, remembered: true }, '阿明'],
  ['as remembered elsewhere', 'other', { ...select, remembered: true }, WRONG],
  ['under a new name', 'home', edit, '小红'],
  ['under a new name elsewhere', 'other', edit, '请先登录此账号，再修改'],
  ['with a name that is taken', 'other', { action: 'register', name: ' 阿明 ' }, '账号名已被使用'],
  ['without a name', 'other', { action: 'register' }, '请填写账号名'],
  ['by a guessed code', 'other', { action: 'link', code: 'AAAAAAAA' }, '关联码无效或已过期'],
])('a login %s', async (_, who, request, outcome) => {
  const player = who === 'home' ? home : other;
  const answer = await ask(player, request);
  expect(typeof answer === 'string' ? answer : answer.name).toBe(outcome);
  // `home` keeps its account from `beforeEach` whatever is answered; `other` may have one only if
  // it was not refused.
  expect(player.account !== null).toBe(who === 'home' || typeof answer !== 'string');
});

test('an account that has lost its name in a damaged file keeps nobody out', async () => {
  tables.table('accounts').clear();
  // Without a `name` this entry would make `spelling` throw if `findByName` did not filter it out
  // first.
  tables.table('accounts').set('damaged', { id: 'damaged' });
  expect(await ask(home, { action: 'register', name: '阿明' })).toMatchObject({ name: '阿明' });
  expect(await ask(other, { ...select, name: '' })).toBe(WRONG);
});

test('a password is kept only as its trace, and a new one takes its place', async () => {
  expect(JSON.stringify([...tables.table('accounts').values()])).not.toContain('秘密');
  await ask(home, { action: 'password', password: '新' });
  expect(await ask(other, { ...select, password: '秘密' })).toBe(WRONG);
  expect(await ask(other, { ...select, password: '新' })).toMatchObject({ bound: true });
});

test('a code links one device, within two minutes', async () => {
  // Expiry is measured with `Date.now()`, so the clock alone is faked and timers stay real.
  vi.useFakeTimers({ toFake: ['Date'] });
  const invite = async () => Object(await ask(home, { action: 'invite' })).code;
  const code = await invite();
  // Codes are made of capitals and digits; `useCode` trims and capitalises before it hashes, so
  // this spelling leads to the same trace.
  expect(await ask(other, { action: 'link', code: ` ${code.toLowerCase()} ` })).toMatchObject({
    name: '阿明',
  });
  expect(await ask(other, { action: 'link', code })).toBe('关联码无效或已过期');
  const late = await invite();
  // One second beyond the 120 that a code lives.
  vi.advanceTimersByTime(121_000);
  expect(await ask(other, { action: 'link', code: late })).toBe('关联码无效或已过期');
  vi.useRealTimers();
});

test('a video is paid once, and never before its time has passed', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const { id } = Object(await ask(home, { action: 'adStart' }));
  const watch = () => ask(home, { action: 'adTick', id, position: 99 });
  // No time has passed, so the smallest of 15, 0 and 99 counts: 0 seconds.
  expect(await watch()).toEqual({ ad: { done: false, seconds: 0 } });
  vi.advanceTimersByTime(15_000);
  // Both calls report a finished video, but only the first one pays.
  expect([await watch(), await watch()]).toEqual(Array(2).fill({ ad: { done: true, seconds: 15 } }));
  // Registration gives revision 1 and the single payment raises it to 2; a second payment would
  // show as 3 and 20 coins.
  expect(await ask(home, { action: 'read' })).toMatchObject({ revision: 2, data: { balance: 10 } });
  vi.useRealTimers();
});

test('another name costs coins, once for each look at the account', async () => {
  const register = (name: string) => ask(home, { action: 'register', name });
  await register('二');
  await register('三');
  // 阿明, 二 and 三 use up the three free names of this founder.
  expect(await register('四')).toBe('账号名额已满，可用金币增加名额');
  // The latest registration logged in last, so this is 三, still at revision 1.
  const account = tables.table<{ id: string; data: object }>('accounts').get(home.account ?? '');
  // Written past `payCoins`, so the revision stays 1 and the purchase below still matches it.
  Object.assign(account ?? {}, { data: { ...account?.data, balance: 200 } });
  const buy = { action: 'buySlot', revision: 1, price: 100 };
  expect(await ask(home, buy)).toMatchObject({ data: { balance: 100 } });
  // The first purchase raised the revision to 2, so the same request no longer fits and takes no
  // more coins.
  expect(await ask(home, buy)).toBe('平台进度已变化，请重新打开账号窗口');
  // Three free names and a bought one make room for a fourth. The balance is that of the new
  // account; coins stay with the account that holds them.
  expect(await register('四')).toMatchObject({ name: '四', data: { balance: 0 } });
});

test('an upload carries out only what the game offers its player', async () => {
  const [{ player }] = [Object(await ask(home, { action: 'read' }))];
  // The first two names and the one read from `null` are not in `CHANGES`, so they are declined
  // without being called. No settlements are sent, so no change is skipped as already counted.
  const ops = [
    { name: 'constructor', args: [] },
    { name: 'loadout', args: [] },
    { name: 'reward', args: ['room:1', { outcome: 'victory', elapsed: null }, 'world'] },
    { name: 'buy', args: ['personalPaint'] },
    null,
  ];
  const answer = await ask(home, { action: 'save', player, ops });
  expect(answer).toMatchObject({ adjusted: true, data: { unlocks: {}, activeMatches: {} } });
  // `other` has never logged in with this account, so it is refused before a change is applied.
  expect(await ask(other, { action: 'save', player, ops })).toBe('请重新登录此账号');
});
