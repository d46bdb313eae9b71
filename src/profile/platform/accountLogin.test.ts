/*
 * Opens accounts and takes launcher logins through a link whose storage is a plain Map, so a test
 * can plant raw entries before the call and read them back afterwards. The login tests hand in an
 * ask function that plays launcher and service, and a shared reload mock counts how often the page
 * would load anew.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AccountLink } from './accountLink';
import { launchAccount } from './accountLogin';
import { activeAccount, hasLeftAccount, rememberPlayer, writeJournal } from './journalStore';
import { openAccountAnyway } from './openAccount';
import { PLAYER, testLink } from './testing/testLink';

const reload = vi.fn();
let texts: Map<string, string>;

beforeEach(() => {
  texts = new Map();
  reload.mockReset();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

// The text 'null' is a stored journal that holds no record, while the bare null leaves the journal
// unwritten.
test.each(['', '{"revision": 3, "da', 'null', '[]', '{"data": 7}', '{"data": []}', null])(
  'the game starts with the account of the device when the journal holds %s',
  (journal) => {
    texts.set('orv.account.active', PLAYER);
    texts.set('orv-tactical-points-v1', '{"balance": 7}');
    if (journal !== null) texts.set(`orv.account.${PLAYER}`, journal);
    const link = testLink(texts, vi.fn());
    const { account, journalLost } = openAccountAnyway(link);
    expect([account.balance, journalLost, activeAccount(link.storage)]).toEqual([7, true, '']);
    expect(texts.get(`orv.account.${PLAYER}`) ?? null).toBe(journal);
    // The launcher leads him back to it.
    expect(hasLeftAccount(link.storage)).toBe(false);
  },
);

test('an app knows that the player has left his account, whatever the browser still has', () => {
  texts.set('orv.account.active', PLAYER);
  const { storage } = testLink(texts, vi.fn());
  expect(hasLeftAccount(storage)).toBe(false);
  vi.stubGlobal('OrvaneAndroid', { accountRecord: () => '' });
  expect(hasLeftAccount(storage)).toBe(true);
});

test.each([
  ['too short', PLAYER.slice(1)],
  ['in capitals', PLAYER.toUpperCase()],
])('an account id that is %s counts as none', (_, id) => {
  texts.set('orv.account.active', id);
  // A well-formed id without a journal gives true, as the null row above shows; false means that
  // no account was looked for.
  expect(openAccountAnyway(testLink(texts, vi.fn())).journalLost).toBe(false);
});

test.each([
  ['its journal', { remembered: true }, PLAYER, null],
  ['nothing without one that was remembered', {}, '', '平台暂不可用，本机记录已保留'],
  ['nothing by another name', { remembered: true, name: '小红' }, '', '平台暂不可用，本机记录已保留'],
])('without a connection a name from the launcher leads to %s', async (_, given, active, failure) => {
  const intents = [{ action: 'select', name: 'ming', ...given }, null];
  const ask: AccountLink['ask'] = async (address) => {
    if (address.endsWith('account-intent')) return Response.json(intents.shift());
    // post turns this into a missing reply, so opening the session fails with 'no session', the
    // one reason for which loginAnyway tries the remembered name.
    throw new TypeError('Failed to fetch');
  };
  const link = testLink(texts, ask, reload);
  writeJournal(link.storage, PLAYER, { revision: 1, data: {}, ops: [], settlements: [] });
  // Stored in full-width capitals and asked for as 'ming': the lookup has to overlook width and
  // case.
  rememberPlayer(link.storage, 'ＭＩＮＧ', PLAYER);
  expect(await launchAccount(link)).toBe(failure);
  expect(activeAccount(link.storage)).toBe(active);
  expect(reload).toHaveBeenCalledTimes(active ? 1 : 0);
  // The intents are used up by now, so nothing is tried and nothing can fail.
  expect(await launchAccount(link)).toBeNull();
});

test('a launcher that keeps silent holds the start screen up for less than five seconds', async () => {
  vi.useFakeTimers();
  const ask: AccountLink['ask'] = (_, request) =>
    new Promise((_, fail) => request?.signal?.addEventListener('abort', () => fail(new Error('aborted'))));
  const ended = vi.fn();
  void launchAccount(testLink(texts, ask, reload)).then(ended);
  // takeIntent gives up after 4500 ms, aborts the request and takes the rejection for no intent,
  // hence null before 4999 ms.
  await vi.advanceTimersByTimeAsync(4999);
  expect(ended).toHaveBeenCalledWith(null);
  vi.useRealTimers();
});
