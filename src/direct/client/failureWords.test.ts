/*
 * Checks how short English failure texts become the words a player reads, and what happens to a
 * text that no pattern matches.
 */
import { expect, test, vi } from 'vitest';
import { failureWords } from './failureWords';

// The order of the patterns counts: the third text also contains invitation, but the pattern with
// expired comes first.
test.each([
  ['RTC channel closed', '对方已离开'],
  ['RTC rule identity mismatch', '双方的游戏版本不同，请更新后再试'],
  ['RTC invitation expired or invalid', '邀请已过期或已更换，请重新生成'],
  [`Unexpected token '随', "随便写的" is not valid JSON`, '连接文本不完整，请重新复制全文'],
  ['Direct authority slow peer; snapshot required', '线路太慢'],
  ['房间已满', '房间已满'],
  ['QR 坏了', 'QR 坏了'],
])('"%s" reads "%s"', (message, words) => {
  expect(failureWords(message)).toBe(words);
});

test('what nobody has words for is kept for those who look into it', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect(failureWords('Direct codec frame limit')).toBe('直连操作失败');
  expect(warn).toHaveBeenCalledWith('Direct codec frame limit');
});
