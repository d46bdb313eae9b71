/*
 * Turns a battle result, its score and its awards into the words that the result dialog shows. The
 * functions only read their arguments and return text, so they can be tested without a page.
 */
import type { SettlementAwards } from '../../page/handles/accountHandles';
import type { BattleResult, Losses, Outcome, ScoreTable } from '../../records/battleTypes';
import { lossTotals } from '../hud/lossReadouts';

const OUTCOMES: Readonly<Record<Outcome, { word: string; title: string }>> = {
  victory: { word: '胜利', title: '胜利了' },
  defeat: { word: '战败', title: '再接再厉' },
  draw: { word: '平局', title: '平局' },
};

/** How the end of a battle is told to a player. */
interface EndWords {
  word: string;
  title: string;
  /** The names of both sides, his own first. */
  sides: readonly [string, string];
}

/** Whoever only watched has neither won nor lost. */
const WATCHED: EndWords = { word: '观战', title: '对局结束', sides: ['左方', '右方'] };

export function endWords(result: BattleResult, watched: boolean): EndWords {
  // The shared constant goes out as it is, whatever the outcome or the reason.
  if (watched) return WATCHED;
  return { word: OUTCOMES[result.outcome].word, title: resultTitle(result), sides: ['我方', '对方'] };
}

function resultTitle({ outcome, opponentLeft, disconnected, abandoned }: BattleResult): string {
  // The way a battle was left comes before its outcome, and the first flag that is set decides: a
  // victory with opponentLeft reads 逃离, not 胜利了.
  if (opponentLeft) return '逃离';
  if (disconnected) return '对方掉线';
  return abandoned ? '已关闭战局' : OUTCOMES[outcome].title;
}

export function resultMessage({ reason }: BattleResult): string {
  if (reason === 'stalemate') return '僵局按歼敌价值判定';
  return reason === 'barracks_destroyed' ? '兵营被击毁' : '对局结束';
}

/** The totals, then one line for each kind of loss. */
export function scoreLines({ rows, totals }: ScoreTable, [own, enemy]: EndWords['sides']): string[] {
  return [
    `歼敌价值　${own} ${totals[0]} · ${enemy} ${totals[1]}`,
    ...rows.map(({ label, value, counts }) => `${label} ×${value} ${counts.join(':')}`),
  ];
}

export function awardText(awards: SettlementAwards | false): string {
  // Each text starts with the separator because it is appended to the time. False means that
  // nothing was saved; awards with a reward of 0 only lose the part about coins.
  if (!awards) return ' · 奖励未保存';
  const { reward, merit, experience } = awards;
  const coins = reward ? ` · 晋升金币 +${reward}` : '';
  return `${coins} · 战功分 ${merit} · 经验分 ${experience}`;
}

export function lossLine(losses: Losses): string {
  const { people, vehicles } = lossTotals(losses);
  const { aircraft, robots, drones } = losses;
  // Robots and drones appear together or not at all: 2 robots and no drones give " / 2机器狗 / 0无人机".
  const machines = robots || drones ? ` / ${robots}机器狗 / ${drones}无人机` : '';
  return `${people}人 / ${vehicles}辆 / ${aircraft}机${machines}`;
}
