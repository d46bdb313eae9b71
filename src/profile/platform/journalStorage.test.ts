/*
 * Calls account methods on a page and reads from its journal which of them became changes for the
 * platform, with which arguments and which receipts. Ops and settlements are read back from
 * storage after the call, so the tests see what a later upload would find, and what is left when a
 * change is refused.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { readJournal } from './journalStore';
import { PLAYER, type PlayedLink, platformPage } from './testing/testLink';

const losses = { infantry: 3, vehicles: 0 };
const victory = { outcome: 'victory', elapsed: 300, ownLosses: losses, enemyLosses: losses } as const;
const host = globalThis as { OrvSaveTerminalPreferences?: () => void };

let texts: Map<string, string>;
let page: PlayedLink;

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  texts = new Map();
  // The service never answers, so no change is confirmed and taken out of the journal again; 100
  // is the balance to start with.
  page = platformPage(texts, () => new Promise(() => {}), 100);
});

afterEach(() => {
  // restoreAllMocks doesn't know of this property, because the test sets it by hand.
  delete host.OrvSaveTerminalPreferences;
  vi.restoreAllMocks();
});

const journal = () => readJournal(page.storage, PLAYER);

// Every ordinary object inherits 'constructor', so the purchase of that name shows that inherited
// names don't pass for goods.
test.each<[string, (account: PlayedLink['account']) => unknown, unknown[]]>([
  ['a purchase', (account) => account.buy('personalPaint'), [['buy', 'personalPaint']]],
  [
    'what was left out of a call',
    (account) => account.equipDecoration('rank', null, undefined),
    [['equipDecoration', 'rank', null]],
  ],
  ['no look at the loadout', (account) => account.loadout(), []],
  ['no refused purchase', (account) => account.buy('constructor'), []],
  [
    'no match that only begins and goes on',
    (account) => account.rememberProgress(account.beginMatch('room:1', true) || '', {} as never),
    [],
  ],
  [
    'no battle against the computer that was given up',
    (account) => account.settle(account.beginMatch() || '', { ...victory, abandoned: true }),
    [],
  ],
  [
    'a settled battle',
    (account) => account.settle(account.beginMatch('room:1', true, 'world') || '', victory),
    [['reward', 'room:1', expect.objectContaining(victory), 'world']],
  ],
  [
    'an escape, as it was last remembered',
    (account) => {
      const token = account.beginMatch('room:1', true) || '';
      account.rememberProgress(token, { elapsed: 60, losses, enemyLosses: losses } as never);
      // Beginning another match gives up the one before: it is never settled here, and the change
      // takes its 60 seconds and its losses from the last progress.
      account.beginMatch('room:2', true);
    },
    [
      [
        'reward',
        'room:1',
        { outcome: 'defeat', abandoned: true, elapsed: 60, ownLosses: losses, enemyLosses: losses },
        'direct',
      ],
    ],
  ],
])('the platform hears of %s', (_, change, heard) => {
  change(page.account);
  expect(journal()?.ops.map(({ name, args }) => [name, ...args])).toEqual(heard);
});

test('a receipt says what the change did', () => {
  page.account.buy('personalPaint');
  page.account.settle(page.account.beginMatch('room:1', true, 'world') || '', victory);
  // The paint takes the balance from 100 to 0, and the second receipt starts from that 0.
  expect(journal()?.settlements).toMatchObject([
    { before: 100, balance: 0, reward: 0, gains: { experience: 0 }, completed: 0 },
    { before: 0, balance: 0, reward: 0, gains: { experience: 20, merit: 6 }, completed: 1, experience: 20 },
  ]);
});

test('a purchase that the host refuses is not uploaded either', () => {
  // This change goes through before the host begins to refuse, and has to remain in the journal
  // while the purchase is missing.
  page.account.selectFaction(false);
  host.OrvSaveTerminalPreferences = () => {
    throw new Error('终端金币保存失败');
  };
  expect(page.account.buy('personalPaint')).toBe(false);
  expect(journal()).toMatchObject({ ops: [{ name: 'selectFaction' }], data: { balance: 100 } });
});

test('a page changes nothing more once the device plays with another account', () => {
  // Only the stored choice changes, as when another page of the device switches; this page still
  // holds its own account in memory.
  texts.set('orv.account.active', '');
  expect(page.account.buy('personalPaint')).toBe(false);
  expect([page.account.balance, journal()?.ops]).toEqual([100, []]);
});
