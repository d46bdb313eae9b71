import { expect, test } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../battle/battleModel';
import { replayBridge } from './replayBridge';
import { fakeDocument, testPage } from './testing/testPage';

test('a replay that fails says so also in its first seconds, in which most notices are held back', () => {
  const find = fakeDocument();
  const replay = Object.assign(M.create(), { phase: 'running', isReplay: true });
  replayBridge(testPage(replay)).report('战局分块缺失');
  expect(find('battleNotices').children).toMatchObject([{ textContent: '回看 · 战局分块缺失' }]);
});
