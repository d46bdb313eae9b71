/*
 * Turns an account's career into the nodes of a page: the totals, a table of recent battles and a
 * folding entry for each milestone. The totals and the milestones both pass their counts through
 * careerStats, so their rates follow the same rules and can be compared. The nodes show the
 * account as it was at the call; a later change needs a new page.
 */
import { newElement } from '../../page/newElement';
import type { TerminalAccount } from '../account/terminalAccount';
import {
  type CareerCounts,
  type CareerOutcome,
  careerScores,
  careerStats,
  type MilestoneRow,
} from '../career/careerRecord';
import { careerThreshold, type EmblemKind } from '../career/careerTables';
import { careerTable, heading, type Metric, metrics, note } from './careerParts';
import { dateTime, duration, percent, rankName, ratio } from './careerTexts';

/**
 * Levels start at 0, so this is the tenth.
 */
const TOP_LEVEL = 9;
const OUTCOMES: Readonly<Record<CareerOutcome, string>> = {
  escaped: '逃离弃局',
  opponentLeft: '对方逃离',
  disconnected: '对方掉线',
  victory: '胜利',
  defeat: '战败',
  draw: '平局',
};

/** What all battles have brought together, the last ones, and when the player was promoted. */
export function settlementPage(account: TerminalAccount): Node[] {
  const { recent, milestones } = account.career;
  // The records are tuples read by position: the names must stay in the order of the record's
  // type.
  const rows = recent.map(([at, outcome, seconds, coins, merit, experience, own, enemy]) => ({
    heading: [`${OUTCOMES[outcome]} · ${duration(seconds)}`, newElement('small', {}, dateTime(at))],
    values: [coins, merit, experience, `${own}/${enemy}`],
  }));
  return [
    heading('累计结算'),
    metrics(settlementMetrics(account)),
    heading('最近 10 局'),
    recent.length > 0
      ? careerTable(['结算', '金币', '战功', '经验', '战损 己/敌'], rows)
      : note('暂无单局记录'),
    heading('晋升里程碑'),
    ...(milestones.length > 0 ? milestones.map(milestoneEntry) : [note('暂无晋升记录')]),
  ];
}

export function settlementMetrics({ career, totals }: Pick<TerminalAccount, 'career' | 'totals'>): Metric[] {
  const { rank, medal, battles, wins, competitive, escapes } = career;
  const { experience, merit } = careerScores(career);
  const { winRate, lossRatio, winTime, heavyRate } = careerStats(career);
  // The medal's level is shown one higher than it is stored, so 0 reads as 1. Without competitive
  // battles the escape rate is 0, as 0 / 0 would give NaN; 3 escapes in 40 give 7.5.
  return [
    [`经验分 · ${rankName(rank)}`, `${experience} 分 · ${nextLevel('rank', rank)}`],
    [`战功分 · 军功章 ${medal + 1} 级`, `${merit} 分 · ${nextLevel('medal', medal)}`],
    ['逃离 / 竞争对战', `${escapes} / ${competitive}`],
    ['逃离率', percent(competitive ? (100 * escapes) / competitive : 0)],
    ['历次结算金币', totals.earned],
    ['有效作战 / 胜局', `${battles} / ${wins}`],
    ['胜率 / 高战损率', `${percent(winRate)} / ${percent(heavyRate)}`],
    ['战损比 / 平均胜利用时', `${ratio(lossRatio)} / ${duration(winTime)}`],
  ];
}

/**
 * At level 2 this names the threshold of level 3. The top level must not ask for one, as no level
 * follows it.
 */
function nextLevel(kind: EmblemKind, level: number): string {
  return level >= TOP_LEVEL ? '最高级' : `下一级 ${careerThreshold(kind, level + 1)} 分`;
}

function milestoneEntry(row: MilestoneRow): HTMLElement {
  const [at, kind, level, merit, experience, battles, wins, own, enemy, wonSeconds, highDamage] = row;
  // Picks the raw counts out of the row under the names that careerStats expects; the rates
  // themselves are not stored.
  const counts: CareerCounts = { battles, wins, own, enemy, wonSeconds, highDamage };
  const { winRate, lossRatio, winTime, heavyRate } = careerStats(counts);
  const reached = kind === 'rank' ? rankName(level) : `军功章 ${level + 1} 级`;
  const then = metrics([
    ['经验 / 战功', `${experience} / ${merit}`],
    ['作战 / 胜局', `${battles} / ${wins}`],
    ['胜率 / 高战损率', `${percent(winRate)} / ${percent(heavyRate)}`],
    ['加权战损 己/敌', `${own}/${enemy}`],
    ['战损比', ratio(lossRatio)],
    ['平均胜利用时', duration(winTime)],
  ]);
  const summary = newElement('summary', {}, `${reached} · ${dateTime(at)}`);
  // The browser opens and closes a details element itself, so no listener is needed.
  return newElement('details', { className: 'career-milestone' }, summary, then);
}
