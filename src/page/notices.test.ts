/*
 * Checks which notices stay on display, for how long and under which category, on a fake document
 * with fake timers. A test puts the shared page into a phase or time, raises texts through the
 * notice, status or supply functions, and reads the list back in order, oldest first.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../battle/battleModel';
import { noticeSupply } from '../session/hud/supplyReadouts';
import { type FakeElement, fakeDocument, type TestPage, testPage } from '../session/testing/testPage';
import { BATTLE_BEGINS, showDeploymentCue } from './deploymentCue';
import { clearBattleNotices, showBattleNotice } from './notices';
import { status } from './statusLine';

let page: TestPage;
let list: FakeElement;

// Running at 60 s lies past the 30 quiet seconds, so a test that changes nothing sees notices of
// every category.
beforeEach(() => {
  vi.useFakeTimers();
  list = fakeDocument()('battleNotices');
  page = testPage(Object.assign(M.create(), { phase: 'running', elapsed: 60 }));
});

function shown(): string[] {
  return list.children.map((notice) => {
    const { textContent, dataset } = notice as FakeElement;
    return `${dataset.category}: ${textContent}`;
  });
}

test('the newest three notices are shown, each for five seconds, and none twice in a row', () => {
  // The second "a" repeats the last notice and is dropped; the later one follows "b" and counts.
  // "c" makes four, so the oldest "a" goes.
  for (const text of ['a', 'a', 'b', 'a', 'c']) showBattleNotice(page, text);
  expect(shown()).toEqual(['info: b', 'info: a', 'info: c']);
  vi.advanceTimersByTime(4000);
  showBattleNotice(page, 'd');
  // "a" and "c" reach 5000 ms here, while "d" is only 1000 ms old.
  vi.advanceTimersByTime(1000);
  expect(shown()).toEqual(['info: d']);
  clearBattleNotices();
  expect(shown()).toEqual([]);
});

test('a battle that begins asks for no more goals', () => {
  page.state.phase = 'targeting';
  status(page, '目标已记录', '剩余1个目标');
  showBattleNotice(page, '玩家退出');
  document
    .getElementById('deploymentCue')
    ?.append(document.createElement('strong'), document.createElement('small'));
  showDeploymentCue(page, BATTLE_BEGINS, 'Battle begins');
  expect(shown()).toEqual(['presence: 玩家退出']);
});

test('a battle begins quietly: only warnings are shown', () => {
  // One second short of the limit. Naming a category does not help the supply text through, while
  // 失败 alone makes the other a warning.
  page.state.elapsed = 29;
  status(page, '已取消', '当前目标保持不变');
  showBattleNotice(page, '你还有3次军援', 'supply');
  showBattleNotice(page, '连接失败');
  expect(shown()).toEqual(['warning: 连接失败']);
});

// Neither 战败 nor 弹药不足 contains a word from the warning list, so their category has to come from
// the status call.
test.each([
  ['胜利', '对局结束', 'battle'],
  ['战败', '对局结束', 'warning'],
  ['火箭炮', '弹药不足', 'warning'],
  ['侦察', '已派出', 'order'],
  ['联机', '目标已同步', 'info'],
])('the status "%s · %s" counts as %s', (tag, text, category) => {
  status(page, tag, text);
  expect(shown()).toEqual([`${category}: ${tag} · ${text}`]);
});

test('each new wave says how many are left, but not the ones before the battle was shown', () => {
  const { state } = page;
  // Sets the waves already used and returns the latest notice, or undefined while there is none.
  const waves = (count: number) => {
    state.modernBatches = [count, 0];
    noticeSupply(page);
    return shown().at(-1);
  };
  state.deploymentLimits.modernWaves = 3;
  // The first count is only remembered and an equal one is silent; the rise to 2 of 3 leaves 1.
  expect([1, 1, 2].map(waves)).toEqual([undefined, undefined, 'supply: 你还有1次军援']);
  clearBattleNotices();
  state.deploymentLimits.modernWaves = -1;
  expect(waves(3)).toBeUndefined();
});
