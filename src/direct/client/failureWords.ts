import { isForPlayers, reasonOf } from '../../rules/reasonOf';

/** Between devices every failure travels as a short English text. These are the ones that a player can act on. */
const WORDS: readonly [RegExp, string][] = [
  [/channel closed|room closed/, '对方已离开'],
  [/slow|backlog/, '线路太慢'],
  [/channel error|connection failed|disconnected|state timeout|send failed/, '线路中断'],
  [/rule identity|RTC rules|rule mismatch/, '双方的游戏版本不同，请更新后再试'],
  [/full|seat unavailable/, '房间已满'],
  [/admission/, '未获准加入这个房间'],
  [/Leave the current/, '请先离开当前房间'],
  [/capability|secure page/, '当前浏览器不支持直连'],
  [/expired|answer not expected|room mismatch|authentication|cancelled/, '邀请已过期或已更换，请重新生成'],
  [/timeout/, '连接超时，请重试'],
  [/JSON|invitation|SDP|proof|offer|answer/i, '连接文本不完整，请重新复制全文'],
];

/** What a player reads of a failure. */
export function failureWords(failure: unknown): string {
  const message = reasonOf(failure);
  if (!message || isForPlayers(message)) return message;
  const known = WORDS.find(([pattern]) => pattern.test(message));
  if (!known) console.warn(message);
  return known?.[1] ?? '直连操作失败';
}
