/*
 * Checks what the end of a battle puts on the page and what it sends to the account.
 * finishedBattle builds a battle that its player has surrendered, with a mocked account; each page
 * test bends that battle or account, calls presentResult and reads the fake elements by id. The
 * last two tests call the text functions directly.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import type { BattlePage } from '../../page/pageState';
import type { BattleResult } from '../../records/battleTypes';
import { type FakeElement, fakeDocument, type TestPage, testPage } from '../testing/testPage';
import { presentResult } from './presentResult';
import { endWords, resultMessage, scoreLines } from './resultTexts';

let find: (id: string) => FakeElement;

beforeEach(() => {
  find = fakeDocument();
});

function finishedBattle(own: Partial<BattlePage> = {}): TestPage {
  const state = M.create();
  M.start(state, 1, 'usa');
  state.phase = 'running';
  // 754 seconds are 12 × 60 + 34, hence the 12:34 in the expected summaries.
  state.elapsed = 754;
  M.surrender(state);
  // With a reward of 0 the summary has no part about coins, only merit and experience.
  const settle = vi.fn(() => ({ reward: 0, completed: 1, protected: 0, fast: 0, experience: 5, merit: 1 }));
  // The fields in own come last, so a test can replace the token or the whole account.
  return testPage(state, { rewardToken: 'token', account: { settle, catchUp() {} } as never, ...own });
}

test('a result is shown with its awards, and settled once', () => {
  const page = finishedBattle();
  presentResult(page);
  expect(find('resultTitle').textContent).toBe('再接再厉');
  expect(find('resultSummary').textContent).toBe('用时 12:34 · 战功分 1 · 经验分 5');
  expect(find('resultStats').childElementCount).toBe(2);
  expect(page.account.settle).toHaveBeenCalledWith(
    'token',
    expect.objectContaining({ outcome: 'defeat', elapsed: 754, protectedResearch: false }),
  );
  // The first call used up the token. The second writes the time afresh and has no awards to add.
  presentResult(page);
  expect(find('resultSummary').textContent).toBe('用时 12:34');
  expect(page.account.settle).toHaveBeenCalledTimes(1);
});

test('an account that refuses or fails leaves the result standing', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const failing = () => {
    throw new Error('full');
  };
  // An answer of false and a thrown error lead to the same words, but only the error is logged:
  // one warning for both rounds.
  for (const settle of [() => false, failing]) {
    const page = finishedBattle({ account: { settle, catchUp() {} } as never });
    presentResult(page);
    expect(find('resultSummary').textContent).toBe('用时 12:34 · 奖励未保存');
    // The token is gone even though nothing was settled, and both team columns are still drawn.
    expect([page.rewardToken, find('resultStats').childElementCount]).toEqual([null, 2]);
  }
  expect(warn).toHaveBeenCalledTimes(1);
});

test('a spectator has neither won nor lost, and settles nothing', () => {
  const page = finishedBattle();
  // The page still holds a token here. It is cleared before the check for a spectator, so it ends
  // as null although the account is not asked.
  Object.assign(page.state, { network: { spectator: true }, playerName: 'Ann' });
  Object.assign(page.state.result ?? {}, { opponent: { type: 'player', name: 'Ben' } });
  presentResult(page);
  expect(find('resultTitle').textContent).toBe('对局结束');
  // The data attribute keeps the raw outcome; only the words change for a spectator.
  expect(find('resultDialog').dataset.outcome).toBe('defeat');
  expect(find('resultMessage').textContent).toBe('Ben击败了Ann');
  expect(page.account.settle).not.toHaveBeenCalled();
  expect(page.rewardToken).toBeNull();
});

test('of a shared battle that somebody has left only what its player has seen is told', () => {
  const page = finishedBattle();
  Object.assign(page.state, { network: { team: 0 } });
  Object.assign(page.state.result ?? {}, { reason: 'departure' });
  presentResult(page);
  const columns = find('resultStats').children as FakeElement[];
  // The first two children of a column are the flag and the name. Of each line after them only the
  // word before the first space is compared.
  const told = columns.map(({ children }) =>
    (children as FakeElement[]).slice(2).map((line) => String(line.children).split(' ')[0]),
  );
  // The viewer's side has losses and survivors, the other side losses alone, and the first contact
  // is missing from both.
  expect(told).toEqual([['战损', '存活'], ['战损']]);
});

test.each<[Partial<BattleResult>, string, string]>([
  [{ outcome: 'victory', reason: 'barracks_destroyed' }, '胜利了', '兵营被击毁'],
  [{ outcome: 'draw', reason: 'stalemate' }, '平局', '僵局按歼敌价值判定'],
  [{ outcome: 'victory', reason: 'departure', opponentLeft: true }, '逃离', '对局结束'],
  [{ outcome: 'victory', reason: 'departure', disconnected: true }, '对方掉线', '对局结束'],
  [{ outcome: 'defeat', reason: 'departure', abandoned: true }, '已关闭战局', '对局结束'],
])('%o reads "%s"', (result, title, message) => {
  // In the last three rows a flag decides the title whatever the outcome is, while the message
  // goes by the reason alone.
  expect(endWords(result as BattleResult, false).title).toBe(title);
  expect(resultMessage(result as BattleResult)).toBe(message);
});

test('the score tells what each side destroyed', () => {
  // Three machines at 2.5 make 7.5 and one makes 2.5, but the totals are passed in and not
  // computed by scoreLines.
  const rows = [{ id: 'robots', label: '战斗机器', value: 2.5, counts: [3, 1] }] as never;
  expect(scoreLines({ rows, totals: [7.5, 2.5] }, ['我方', '对方'])).toEqual([
    '歼敌价值　我方 7.5 · 对方 2.5',
    '战斗机器 ×2.5 3:1',
  ]);
});
