/*
 * Drives a whole account through createAccount on top of a small storage held in memory. Each test
 * prepares a stored record, calls the account's operations, and then compares up to four places:
 * the account in memory, the stored text, the host's save function and the events announced. The
 * host function and the event recorder are shared by all tests, so they are set up and cleared
 * around each one. Most prices here are 100, which makes the balances easy to follow.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { MatchSettlement } from '../../page/handles/accountHandles';
import type { FactionPreset } from '../../rules/loadout/unitTables';
import { factionRoles } from '../../rules/loadout/unitTables';
import type { AccountOperation, AccountStorage } from './accountTransaction';
import { KEY } from './accountTransaction';
import { createAccount } from './terminalAccount';

/** Keeps texts as the page's local storage does. */
function shelf(stored?: object) {
  const texts = new Map<string, string>();
  // The defaults come before the spread, so a test can override them. With launchReset true
  // createAccount skips greetDevice, and the first write a test sees is its own. Without a stored
  // object the shelf stays empty and read gives null.
  if (stored) texts.set(KEY, JSON.stringify({ version: 4, launchReset: true, ...stored }));
  // The spy on setItem takes the operation as a third argument, which the tests of the journal
  // look at; the Map ignores it.
  const storage = {
    getItem: (key: string) => texts.get(key) ?? null,
    setItem: vi.fn((key: string, text: string, _operation?: AccountOperation) => void texts.set(key, text)),
  };
  return { storage, read: () => JSON.parse(texts.get(KEY) ?? 'null') };
}

/**
 * For tests that look at the account alone and need neither the stored text nor the spy.
 */
const accountWith = (stored: object) => createAccount(shelf(stored).storage);
const host = globalThis as { OrvSaveTerminalPreferences?: (synchronous: boolean) => void };
const announced = vi.fn();
const paint = { colors: ['#000000', '#111111', '#222222'], pattern: 'solid', accessories: {} };
/**
 * Fills every role that factionRoles names for 1970 and leaves 2030 empty, which saveFaction
 * accepts.
 */
const india: FactionPreset = {
  icon: 'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAADAAAAAw',
  choices: {
    '1970': Object.fromEntries(Object.keys(factionRoles('1970')).map((role) => [role, 'india'])),
    '2030': {},
  },
};

// The stub records just the type of an event, so tests can compare the whole list of announcements
// as plain strings.
beforeEach(() => {
  vi.stubGlobal('dispatchEvent', (event: Event) => announced(event.type));
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

// The host function is assigned directly, so unstubAllGlobals would not remove it; one that throws
// would make changes fail in later tests. The recorder is created once for all tests and would
// otherwise carry its calls over.
afterEach(() => {
  delete host.OrvSaveTerminalPreferences;
  announced.mockReset();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

describe('a stored account', () => {
  test('begins with a name of its own and is written at once', () => {
    const { storage, read } = shelf();
    const account = createAccount(storage);
    // Each of the four numbers has 32 bits and is written without leading zeros, hence one to
    // eight digits: 255 becomes ff.
    expect(account.terminalId).toMatch(/^[0-9a-f]{1,8}(-[0-9a-f]{1,8}){3}$/);
    // The round trip through JSON leaves out the operations, which are not enumerable, so just the
    // record is compared.
    expect(read()).toEqual(JSON.parse(JSON.stringify(account)));
    expect(read()).toMatchObject({ launchReset: true, balance: 0, selectedPaint: -1 });
    expect(Object.keys(read()).slice(0, 3)).toEqual(['version', 'terminalId', 'tickets']);
    expect(createAccount(storage).terminalId).toBe(account.terminalId);
    // One write for both creations: the second one finds launchReset true in the stored text and
    // has nothing to greet or save.
    expect(storage.setItem).toHaveBeenCalledOnce();
  });

  // As long as launchReset is false in the stored text, the next createAccount calls greetDevice
  // again. So the flag must stay false both in memory and in storage when the host throws, and the
  // balance of 7 must survive.
  test('greets the device again next time when the host did not take it', () => {
    host.OrvSaveTerminalPreferences = () => {
      throw new Error('终端金币保存失败');
    };
    const { storage, read } = shelf({ launchReset: false, balance: 7 });
    expect(createAccount(storage)).toMatchObject({ launchReset: false, balance: 7 });
    expect(read()).toMatchObject({ launchReset: false, balance: 7 });
  });

  test('keeps what is valid', () => {
    // The record mixes good and bad entries. Unlocks are given with version 2 and come back empty,
    // while other tests keep theirs with version 4.
    const account = accountWith({
      version: 2,
      balance: 5.5,
      tickets: 3,
      unlocks: { personalPaint: true },
      selectedFaction: 7,
      paints: [null, ...Array(11).fill(paint), paint, paint],
      daily: { '2024-05-02': 2, '2024-05-01': 1, someday: 3, constructor: 4 },
      copiedTactics: ['regiment:2:rush:primary', 'regiment:6:rush:primary'],
      activeMatches: Object.fromEntries(Array.from({ length: 40 }, (_, n) => [`m${n}`, `t${n}`])),
    });
    expect(account).toMatchObject({ balance: 0, tickets: 3, unlocks: {}, selectedFaction: -1 });
    // Fourteen entries are stored. Cutting them to twelve slots and then dropping the null leaves
    // 11; dropping the null first would leave 12.
    expect(account.paints).toHaveLength(11);
    // Compared as a list of entries because the order counts: the days come out oldest first, and
    // keys that are no dates are gone.
    expect(Object.entries(account.daily)).toEqual([
      ['2024-05-01', 1],
      ['2024-05-02', 2],
    ]);
    expect(account.copiedTactics).toEqual(['regiment:2:rush:primary']);
    expect(Object.keys(account.activeMatches)).toHaveLength(32);
    // Of 40 matches 32 stay, and the one added last must be among them.
    expect(account.activeMatches).toHaveProperty('m39');
  });
});

describe('a change', () => {
  test('is written, handed to the host and announced', () => {
    const { storage, read } = shelf({ balance: 100 });
    const account = createAccount(storage);
    host.OrvSaveTerminalPreferences = vi.fn();
    expect(account.buy('regiment:3:rush:primary')).toBe(true);
    // Regiments are numbered from 1 but stored from index 0, so index 2 is regiment 3.
    expect(account.regiments[2]?.slots.rush.primary.locked).toBe(false);
    expect(read()).toMatchObject({ balance: 0, unlocks: { 'regiment:3:rush:primary': true } });
    // Without a journal the storage gets a key and a text, with no third argument.
    expect(storage.setItem.mock.lastCall).toHaveLength(2);
    expect(host.OrvSaveTerminalPreferences).toHaveBeenCalledWith(true);
    expect(announced.mock.calls).toEqual([['orv-points-changed']]);
  });

  test('that is refused leaves no trace', () => {
    // One coin short of the price of 100.
    const { storage } = shelf({ balance: 99 });
    const account = createAccount(storage);
    const before = JSON.stringify(account);
    expect(account.buy('personalPaint')).toBe(false);
    // Every plain object inherits constructor and toString, so a careless lookup in a price table
    // would find something under these names.
    expect(account.buy('constructor')).toBe(false);
    expect(account.buyDecoration('toString')).toBe(false);
    expect(JSON.stringify(account)).toBe(before);
    expect(storage.setItem).not.toHaveBeenCalled();
    expect(announced).not.toHaveBeenCalled();
  });

  // The balance covers the price, so the refusal comes from the host alone. Both the account in
  // memory and the stored text must return to their state before the purchase, and no event may
  // tell the page of a change.
  test('is undone everywhere when the host refuses it', () => {
    const { storage, read } = shelf({ balance: 100 });
    const account = createAccount(storage);
    host.OrvSaveTerminalPreferences = () => {
      throw new Error('终端金币保存失败');
    };
    expect(account.buy('personalPaint')).toBe(false);
    expect(account).toMatchObject({ balance: 100, unlocks: {} });
    expect(read()).toMatchObject({ balance: 100, unlocks: {} });
    expect(announced).not.toHaveBeenCalled();
  });

  test('joins what another page has stored meanwhile', () => {
    const { storage, read } = shelf({ balance: 300 });
    // Both accounts are created before either buys, so each starts with its own copy of 300 coins.
    // A purchase has to build on the stored text, or the second would overwrite the first: 300 -
    // 100 - 100 leaves 100.
    const [here, there] = [createAccount(storage), createAccount(storage)];
    there.buy('personalPaint');
    here.buy('personalFaction');
    expect(read()).toMatchObject({ balance: 100, unlocks: { personalPaint: true, personalFaction: true } });
    // The last 100 coins go here, so the next purchase fails. This account now also holds the
    // faction that the other one bought.
    expect(there.buy('regiment:3:rush:primary')).toBe(true);
    expect(there.buy('regiment:4:rush:primary')).toBe(false);
    expect(there).toMatchObject({ balance: 0, unlocks: { personalFaction: true } });
  });

  test('is refused when the account no longer fits', () => {
    const icon = `data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAADAAAAAw${'A'.repeat(4000)}`;
    // The 100 coins would pay for the paint, so money is not the reason for the refusal. The long
    // name and the icon already take up more than 49,000 characters.
    const account = accountWith({
      balance: 100,
      terminalId: 'x'.repeat(45_000),
      profile: { factionIcon: icon },
    });
    expect(account.buy('personalPaint')).toBe(false);
    expect(account.balance).toBe(100);
    expect(account.loadout().paint).toBeNull();
  });

  test('in a journal carries its operation, and is withdrawn with it when it fails later', () => {
    const { storage } = shelf({ balance: 200, officers: [{ level: 1 }] });
    const withdraw = vi.fn();
    // Operations are recorded only when journal is exactly true; any other value counts as no
    // journal.
    const journal: AccountStorage = { ...storage, journal: true, withdraw };
    const account = createAccount(journal);
    account.copyRegiment(2);
    expect(storage.setItem.mock.lastCall?.[2]).toEqual({ name: 'copyRegiment', args: [2] });
    // beginMatch answers false when it refuses, so the fallback turns the result into a string for
    // the calls below.
    const token = account.beginMatch('room:1', true, 'world') || '';
    const battle = { elapsed: 5, losses: { infantry: 1 }, enemyLosses: {}, playerName: '阿明', units: [] };
    account.rememberProgress(token, battle);
    // The units are what the journal leaves out of a battle; the other four fields go into the
    // recorded operation.
    const { units: _, ...kept } = battle;
    expect(storage.setItem.mock.lastCall?.[2]).toEqual({ name: 'rememberProgress', args: [token, kept] });
    expect(withdraw).not.toHaveBeenCalled();

    host.OrvSaveTerminalPreferences = () => {
      throw new Error('终端金币保存失败');
    };
    // The host fails after the operation was handed to the journal, so it must be withdrawn
    // exactly once. The last write has two arguments: it restores the record and carries no
    // operation.
    expect(account.buy('personalPaint')).toBe(false);
    expect(withdraw).toHaveBeenCalledOnce();
    expect(storage.setItem.mock.lastCall).toHaveLength(2);
  });
});

describe('purchases', () => {
  test('are paid with tickets first, one for any price', () => {
    // Each of the first two purchases uses up a ticket. The third finds no ticket and no coins,
    // while buying the paint again succeeds because it is already unlocked and costs nothing.
    const account = accountWith({ tickets: 2 });
    expect(account.buyDecoration('rank-top-2')).toBe(true);
    expect(account.buy('personalPaint')).toBe(true);
    expect(account.buy('personalFaction')).toBe(false);
    expect(account.buy('personalPaint')).toBe(true);
    expect(account.equipDecoration('medal', 'rank-top-2')).toBe(false);
    // Buying the decoration also put it on, in the place its own entry names. Taking it off below
    // empties that place but leaves it owned.
    expect(account.career.equipped.rank).toEqual({ top: 'rank-top-2' });
    account.equipDecoration('rank', null, 'top');
    expect(account.career).toMatchObject({ owned: ['rank-top-2'], equipped: { rank: {} } });
  });

  test('of paints cost from the second one on', () => {
    const account = accountWith({ balance: 100, unlocks: { personalPaint: true } });
    // Slots are filled in order: slot 1 is refused while slot 0 is empty, although the 100 coins
    // would pay for it.
    expect(account.savePaint(1, paint)).toBe(false);
    expect([account.savePaint(0, paint), account.balance]).toEqual([true, 100]);
    expect([account.savePaint(1, paint), account.balance]).toEqual([true, 0]);
    // Overwriting a filled slot is free, so it works with a balance of 0.
    expect(account.savePaint(0, { ...paint, pattern: 'camo' })).toBe(true);
    expect(account.savePaint(3, paint)).toBe(false);
    expect(account.selectPaint(2)).toBe(false);
    expect(account.loadout().paint?.pattern).toBe('camo');
    // All twelve slots are taken. Slot 12 lies past the end and is refused, and overwriting slot
    // 11 leaves the ticket unspent.
    const full = accountWith({ tickets: 1, unlocks: { personalPaint: true }, paints: Array(12).fill(paint) });
    expect([full.savePaint(12, paint), full.savePaint(11, paint), full.tickets]).toEqual([false, true, 1]);
  });

  test('train officers step by step, but never the commander', () => {
    const officers = [{ level: 4, unlocked: 3, strategies: [true, false, true] }, {}, { level: 2 }];
    const account = accountWith({ balance: 700, officers });
    expect(account.buyOfficerStrategy(3, 3)).toBe(false);
    // Slot 1 is already unlocked for an officer stored without any strategies, so the answer is
    // true and nothing is paid.
    expect([account.buyOfficerStrategy(3, 1), account.balance]).toEqual([true, 700]);
    // Level 2 to 4 and slot 1 to 3 make four steps at 100 each, so 700 falls to 300.
    expect(account.copyOfficer(3)).toBe(true);
    expect(account.balance).toBe(300);
    expect(account.officers[2]).toEqual({ ...account.officers[0], id: 3 });
    expect(account.buyOfficerStrategy(3, 4)).toBe(true);
    expect(account.setOfficerStrategy(3, 5, true)).toBe(false);
    expect(account.upgradeOfficer(3)).toBe(true);
    expect(account.officers[2]).toMatchObject({ level: 5, unlocked: 4 });
    // Of the 300 left after copying, 100 went for the fourth strategy and 100 for the step from
    // level 4 to 5.
    expect(account.balance).toBe(100);
    expect(account.officers[0]).toMatchObject({ level: 4, unlocked: 3 });
    // Id 6 is the commander, whom the lookup of trainees leaves out, so every kind of training is
    // refused.
    expect([
      account.upgradeOfficer(6),
      account.copyOfficer(6),
      account.setOfficerStrategy(6, 1, false),
    ]).toEqual([false, false, false]);
  });
});

describe('the loadout', () => {
  test('holds only tactics that are unlocked or copied', () => {
    const primary = 'regiment:1:defend:primary';
    const account = accountWith({ unlocks: { [primary]: true } });
    const tactic = { id: 'screen', shape: '强盾', condition: 'contact' };
    // The profile may hold tactics that are still locked. They are stored as given and filtered
    // when the loadout is made.
    account.saveProfile({
      tactics: {
        [primary]: tactic,
        'regiment:2:defend:conditional': tactic,
        'regiment:3:rush:primary': tactic,
      },
      roster: {},
      paint: null,
    });
    expect(account.loadout().tactics).toEqual({ [primary]: tactic });
    // Regiment 1 is the one copied from, so it cannot be the target.
    expect(account.copyRegiment(1)).toBe(false);
    expect(account.copyRegiment(2)).toBe(true);
    const { tactics } = account.loadout();
    expect(tactics['regiment:2:defend:primary']).toEqual(tactic);
    // The tactic saved for this slot earlier does not slip in with the copy.
    expect(tactics).not.toHaveProperty('regiment:2:defend:conditional');
    expect(tactics['regiment:2:rush:conditional']?.id).toBe('breakthrough');
  });

  test('wears the faction in use while it is unlocked', () => {
    // Only the faction at index 1 is unlocked, so saving at index 0 is refused.
    const account = accountWith({ unlocks: { 'personalFaction:1': true } });
    expect(account.saveFaction(0, india)).toBe(false);
    expect(account.saveFaction(1, { icon: null, choices: { '1970': { tank: 'india' }, '2030': {} } })).toBe(
      false,
    );
    expect(account.saveFaction(1, india)).toBe(true);
    // Saving also puts the faction into use; no call to selectFaction is needed before the loadout
    // shows its icon and roster.
    expect(account.loadout()).toMatchObject({
      factionIcon: india.icon,
      roster: { '5:1970': { 3: 'india:tank' } },
    });
    expect(account.selectFaction(true, -1)).toBe(false);
    expect(account.selectFaction(false)).toBe(true);
    expect(account.loadout()).toMatchObject({ roster: {} });
    expect(account.loadout()).not.toHaveProperty('factionIcon');
  });
});

describe('a match', () => {
  const losses = { infantry: 10, vehicles: 1 };
  const win: MatchSettlement = { outcome: 'victory', elapsed: 300, ownLosses: losses, enemyLosses: losses };

  test('has one token and is settled once', () => {
    const account = accountWith({ terminalId: 'device' });
    const token = account.beginMatch('room:1', true, 'world') || '';
    expect(token).toBe('device:1');
    expect(account.beginMatch('room:1', true, 'world')).toBe(token);
    // An impossible result is refused without closing the match, so the same token can still be
    // settled on the next line.
    expect(account.settle(token, { ...win, elapsed: -1 })).toBe(false);
    // Months count from 0 in a Date, so 4 is May and the day is stored as 2024-05-31.
    expect(account.settle(token, win, new Date(2024, 4, 31))).toMatchObject({ completed: 1, experience: 20 });
    expect(account.settle(token, win)).toBe(false);
    expect(account.beginMatch('room:1', true, 'world')).toBe(false);
    expect(account).toMatchObject({
      currentMatch: null,
      totals: { completed: 1 },
      daily: { '2024-05-31': 0 },
    });
    // An inherited name must work as a key like any other. The number is 2 because the refused
    // attempt above used none up.
    expect(account.beginMatch('constructor')).toBe('device:2');
  });

  test('pays for promotions, but never beyond what can be counted', () => {
    const career = { battles: 9, wins: 9, own: 10, enemy: 100, wonSeconds: 900, experiencePoints: 140 };
    const account = accountWith({ career });
    const token = account.beginMatch(null, true, 'world') || '';
    expect(account.settle(token, win, new Date(2024, 4, 31))).toMatchObject({ reward: 300 });
    expect(account).toMatchObject({ balance: 300, totals: { earned: 300 }, daily: { '2024-05-31': 300 } });

    // Ten below the largest safe integer, a reward of 300 would no longer be counted exactly. The
    // whole settlement is refused: the career stays at 9 battles and the match remains open.
    const rich = accountWith({ career, balance: Number.MAX_SAFE_INTEGER - 10 });
    const last = rich.beginMatch(null, true, 'world') || '';
    expect(rich.settle(last, win)).toBe(false);
    expect(rich.career.battles).toBe(9);
    expect(Object.values(rich.activeMatches)).toEqual([last]);
  });

  test.each([
    { key: 'room:1', token: 'device:1', competitive: true, mode: 'direct', progress: { elapsed: -3 } },
    { key: 'room:1', token: 'device:1', competitive: true, mode: 7, progress: 'gone' },
    { key: 'room:1', token: ['device:1'], competitive: true },
    ['room:1'],
  ])('that was damaged stands in the way of no other: %j', (currentMatch) => {
    const account = accountWith({ nextMatch: 1, activeMatches: { 'room:1': 'device:1' }, currentMatch });
    // The count goes on from nextMatch, so the new token ends in 2. The part before it is random,
    // as no terminalId was stored.
    expect(account.beginMatch('room:2', true)).toMatch(/:2$/);
  });

  test('that is competitive and left for another one counts as an escape, as it was last remembered', () => {
    const account = accountWith({ career: { experiencePoints: 50 } });
    const token = account.beginMatch('room:1', true) || '';
    // The player's losses are a copy of their own because the test changes them below, and the
    // shared object also serves as the enemy's losses.
    const battle = { elapsed: 60, losses: { ...losses }, enemyLosses: losses, playerName: '阿明' };
    expect(account.rememberProgress(token, battle)).toBe(true);
    battle.losses.infantry = 99;
    expect(account.rememberProgress('', battle)).toBe(false);
    const next = account.beginMatch('room:2', false);
    // Own losses of 15 are 10 infantry at 1 and 1 vehicle at 5. Had the account kept a reference
    // to the battle, the later 99 would make it 104. The escape takes 5 experience from 50.
    expect(account.career).toMatchObject({ escapes: 1, competitive: 1, own: 15, experiencePoints: 45 });
    expect(account.activeMatches).toEqual({ 'room:2': next });

    // The match left here was not competitive, so it disappears without being scored or listed as
    // settled.
    account.beginMatch(null);
    expect(account.career.battles).toBe(1);
    expect(Object.keys(account.activeMatches)).toHaveLength(1);
    expect(account.settledMatches).toEqual({ 'room:1': token });
  });
});
